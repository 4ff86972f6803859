import { computed } from 'vue'
import { scanList, type ReadCode } from '@/flows/scan-list'
import { cageStatus, type RollCage } from '@/records/distribution'
import { unless } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { lacksOwnChange } from '@/services/unsent'
import { act } from '@/trips/actions'
import type { AtStop } from '../../../trip/stop/stop-session'

const missing = 'Vui lòng quét hoặc nhập tay ID Roll cage trước.'

/** The wheeled cages of a stop: those to hand over, or the empty ones that go back. */
export const showPopupListRollCage = (session: AtStop, returned = false) =>
  returned ? takeBack(session) : handOver(session)

/** Cages to hand over: each one is posted as soon as its code is read. */
async function handOver(session: AtStop) {
  const { trip, stop } = session
  const cages = () => session.stop.ListRollCage ?? []
  const done = computed(
    () =>
      new Set(
        cages()
          .filter(({ StatusID = 0 }) => StatusID >= cageStatus.handedOver)
          .map(({ ID }) => ID),
      ),
  )
  const isDone = ({ ID }: RollCage) => done.value.has(ID)
  let changed = false

  /** Marks the cage in the shown record. The trip itself is loaded again when the list is closed. */
  function note(delivered: RollCage) {
    changed = true
    session.stop = {
      ...session.stop,
      ListRollCage: cages().map(cage =>
        cage.ID === delivered.ID ? { ...cage, StatusID: cageStatus.handedOver } : cage,
      ),
    }
  }
  const read: ReadCode<RollCage> = async code => {
    if (!code) return missing
    const cage = cages().find(({ Code }) => Code === code)
    if (!cage) return 'ID Roll Cage không hợp lệ ở điểm giao này.'
    const fields = { ListID: [cage.ID], ListString1: null }
    const body = unless(() => isDone(cage), fields)
    const once = { subject: `cage ${cage.ID} handed over` }
    return (await act(trip, 'scanRollCage', body, { stop, codeRefuses: true, accepted: () => note(cage), once })) && []
  }

  await scanList({
    title: 'Danh sách ID Roll cage',
    column: 'ID ROLL CAGE',
    rows: cages(),
    scans: [{ caption: 'SCAN ID ROLL CAGE', read }],
    typed: { placeholder: 'Nhập tay ID Roll Cage', read },
    finished: { column: 'TÌNH TRẠNG', text: 'Đã giao', is: isDone },
    copies: cage => !isDone(cage),
    confirm: () => true,
  })
  if (changed) await session.reload()
}

/** Scanned cages that the driver has not confirmed: they stay until the stop is closed. */
const unsent = new WeakMap<AtStop, RollCage[]>()

/** Cages that go back: all of them are posted as one list. */
async function takeBack(session: AtStop) {
  const { trip, stop } = session
  const stored = () => session.stop.ListRollCageReturn ?? []
  const isStored = ({ ID }: RollCage) => !!ID && stored().some(cage => cage.ID === ID)
  let changed = false

  const read: ReadCode<RollCage> = (Code, rows) => {
    if (!Code) return missing
    return rows.some(cage => cage.Code === Code) ? 'ID Roll Cage đã được quét.' : [{ Code }]
  }
  function note(removed: RollCage) {
    changed = true
    session.stop = { ...session.stop, ListRollCageReturn: stored().filter(({ ID }) => ID !== removed.ID) }
  }
  async function remove(cage: RollCage) {
    if (
      !(await dialogService.confirm({
        title: 'Thông báo',
        message: 'Bạn có chắc muốn xóa ID Roll cage này?',
        takesAway: true,
      }))
    )
      return false
    if (!isStored(cage)) return true
    const body = unless(() => !isStored(cage), { ListID: [cage.ID] })
    const once = { subject: `cage ${cage.ID} not taken back` }
    const how = { stop, codeRefuses: true, accepted: () => note(cage), once }
    return (await act(trip, 'deleteRollCageReturn', body, how)) ?? !isStored(cage)
  }
  /** Posts the codes of the whole list. Posting them twice changes nothing. */
  const send = (cages: RollCage[]) => {
    const fields = { ListString1: cages.map(({ Code }) => Code), ListID: null }
    return act(trip, 'scanRollCageReturn', fields, { stop, codeRefuses: true, accepted: () => unsent.delete(session) })
  }

  const waiting = (unsent.get(session) ?? []).filter(({ Code }) => !stored().some(cage => cage.Code === Code))
  const sent = await scanList({
    title: 'Danh sách ID Roll cage trả về',
    column: 'ID ROLL CAGE TRẢ VỀ',
    rows: [...stored(), ...waiting],
    scans: [{ caption: 'SCAN ID ROLL CAGE TRẢ VỀ', read }],
    typed: { placeholder: 'Nhập tay ID Roll Cage trả về', read },
    remove,
    confirm: send,
    left(cages) {
      const scanned = cages.filter(cage => !isStored(cage))
      unsent.set(session, scanned)
      // Handed-over cages need no such tap, and nothing would remind him when he leaves the stop.
      if (scanned.length && session.isInSight() && !lacksOwnChange())
        void dialogService.tell('Roll cage trả về vừa quét chưa được gửi, vui lòng bấm "Xác nhận" trước khi rời điểm.')
    },
  })
  if (sent || changed) await session.reload()
}
