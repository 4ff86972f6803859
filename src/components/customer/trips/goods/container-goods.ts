/*
 * Turns the containers of a trip into cards of captioned fields, one card per container.
 */
import { text } from '@/app/texts'
import type { CustomerCOTOMaster } from '@/records/customer-trips'
import type { TripView } from '../trip-kinds'
import type { Goods } from './goods'

/**
 * The order code takes the full twelve twelfths and the others six, so they stand in pairs.
 * Missing values become empty strings.
 */
export const containerGoods = ({ trip }: TripView<CustomerCOTOMaster>): Goods => ({
  tab: 'Cont/Seal',
  title: 'DetailMasterContSeal',
  cards: {
    width: 6,
    fields: trip.ListContainer.map(({ OrderCode, ContainerNo, PackingName, SealNo1, SealNo2 }) => [
      [text('DetailMasterOrderCode'), OrderCode ?? '', 12],
      [text('DetailMasterContainerNo'), ContainerNo ?? ''],
      [text('DetailMasterTypeContainer'), PackingName ?? ''],
      [text('DetailMasterSeal1'), SealNo1 ?? ''],
      [text('DetailMasterSeal2'), SealNo2 ?? ''],
    ]),
  },
})
