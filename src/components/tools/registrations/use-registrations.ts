/*
 * Drives one tab of registrations: it pages through the server's list, turns each row into a card
 * with its actions, and posts a decision once it has been confirmed. What differs between vehicles
 * and drivers comes in through the kind, and the common filters through a function, so that each
 * request reads them as they are at that moment. A decision looks its row up again first and posts
 * only if the status is still the one that the card shows.
 */
import { reactive } from 'vue'
import { VERSION_STRING } from '@/app/build'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { showPhotos } from '@/flows/photos/use-photos'
import { findRows } from '@/flows/lists/find-rows'
import { usePages, type Pages } from '@/flows/lists/use-pages'
import type { BarAction } from '@/look/ActionBar.vue'
import { registrationActions, type Registration } from '@/records/registrations'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { useRenewal } from '@/services/unsent'
import { ifOffered } from '@/trips/if-offered'
import { tellNews } from '@/trips/if-seen'
import { decisionsOn, statusOf, type RegistrationKind } from './registration-kinds'

const { DOD } = apiService.url

/** The filters that both kinds share. */
interface SharedFilters {
  DateFrom: Date
  DateTo: Date
  ListStatusID: number[]
  ListVendorID: number[]
}

/** What a card shows of a registration, and what can be done there. */
interface RegistrationCard {
  key: number
  status: string
  colour?: string
  facts: [string, string | number][]
  actions: BarAction[]
}

/** One tab, for vehicles or for drivers. */
export interface Registrations {
  search: { typed: string; kinds: { ID: number; Name: string; placeholder: string }[]; find(): void }
  list: Pages<object>
  cards(): RegistrationCard[]
}

/** The registrations of one kind, and the decisions about them. */
export function useRegistrations<Row extends Registration>(
  kind: RegistrationKind<Row>,
  sharedFilters: () => SharedFilters,
): Registrations {
  // What is typed counts only after find() has copied it to applied. Otherwise a further page,
  // loaded while somebody types, would belong to another search than the pages before it.
  const search = reactive({ typed: '', applied: '', kinds: [{ ID: 0, ...kind.search }], find })
  const asked = () => ({ ...sharedFilters(), SearchText: search.applied })
  const load = (PageIndex: number, PageSize: number, filter: ReturnType<typeof asked>) =>
    apiService.call<Row[] | undefined>({
      url: DOD[kind.list],
      data: { filter: { ...filter, PageIndex, PageSize, VersionString: VERSION_STRING } },
    })
  const list: Pages<Row> = usePages({ filter: asked, load, key: ({ ID }) => ID })
  useRenewal(list.renew)

  function find() {
    search.applied = search.typed
    void list.restart()
  }

  async function decide(row: Row, { type, question }: ReturnType<typeof decisionsOn>[number]) {
    const message = `${question} ${kind.noun} [${kind.name(row)}] ?`
    // Only taking an approval back is marked as taking something away. Without a yes nothing is
    // asked or posted.
    if (!(await dialogService.confirm({ title: 'Xác nhận', message, takesAway: type === 'unApprove' }))) return
    const StatusID = registrationActions[type]
    const chosen = sharedFilters().ListStatusID
    // No chosen status means no restriction, so the row stays. With 1 and 2 chosen, a new status 3
    // takes it out of the list; with 3 among them it remains.
    const hasLeft = chosen.length > 0 && !chosen.includes(StatusID)
    // A colleague may have decided meanwhile. A card stays in the list although its status is not among the chosen ones.
    const filter = { ...sharedFilters(), ListStatusID: [], SearchText: kind.name(row) }
    const ifAsSeen = ifOffered(async () => {
      const [now] = await findRows((page, size) => load(page, size, filter), [row.ID])
      // If the server does not find it by its name, it decides by itself.
      const found = now ?? row
      if (found.StatusID === row.StatusID) return { action: { ActionType: type, ID: row.ID } }
      // If the row already has the status wanted, this gives false and tells no news. With any
      // other status the user reads which one it has now.
      return found.StatusID !== StatusID && tellNews('hồ sơ', [kind.name(row), statusOf(found)?.Name])
    }, 'hồ sơ')
    await write(DOD[kind.action], ifAsSeen, {
      once: { subject: `registration of ${kind.noun} ${row.ID}` },
      // The list learns the new status without being loaded again. hasLeft was worked out before
      // the post, so filters changed meanwhile don't count.
      accepted: () => list.change(row, { StatusID } as Partial<Row>, hasLeft),
    })
  }

  const photosOf = ({ ID }: Row): PhotoOwner => ({ list: () => ({ url: DOD[kind.photos], data: { filter: { ID } } }) })

  function cardOf(row: Row): RegistrationCard {
    const status = statusOf(row)
    return {
      key: row.ID,
      status: status?.heading ?? '',
      colour: status?.Color,
      facts: kind.facts(row),
      actions: [
        { caption: 'Xem hình', run: () => showPhotos(photosOf(row), { title: 'Danh sách hình', tap: 'view' }) },
        ...decisionsOn(row).map(decision => ({
          caption: decision.caption,
          main: decision.type === 'approve',
          takesAway: decision.type === 'unApprove',
          run: () => decide(row, decision),
        })),
      ],
    }
  }

  // A function, so that each call builds the cards from the rows of that moment.
  return { search, list, cards: () => list.rows.map(cardOf) }
}
