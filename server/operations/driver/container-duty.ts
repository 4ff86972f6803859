/*
 * Runs a driver's duties of watching containers in a yard. A duty goes from state 0 through 1 to
 * 2, and its watched set holds the IDs of the containers the driver has taken on. The action
 * handler finds the duty and passes it to the matching function in changes, which alters it in
 * place; the lists then split its containers by that set. Notes and photos are kept on the
 * containers themselves.
 */
import type { PODFile } from '../../../src/records/files.ts'
import type { ServerReply } from '../../../src/records/reply.ts'
import { now, refuse } from '../../actions/rules.ts'
import { dutiesOf, type Duty } from '../../data/duties.ts'
import type { Operations, Request } from '../../tenant.ts'

interface Change {
  Action: string
  MasterDutyID: number
  ListOPSContainerID?: number[] | null
  OPSContainerID?: number
  DutyNote?: string
}

/**
 * A change returns something only when it refuses; returning nothing means success.
 */
type Outcome = ServerReply | void

const changes: Record<string, (duty: Duty, change: Change, duties: Duty[]) => Outcome> = {
  StartDuty(duty, _, duties) {
    // Only one duty may run at a time. The search includes the duty itself, so starting it twice
    // is refused too.
    const running = duties.find(({ state }) => state === 1)
    if (running) return refuse(`Lệnh trực ${running.record.MasterCode} chưa hoàn tất.`)
    duty.state = 1
    duty.record.ATD = now()
  },
  // A missing or null list changes nothing, and as watched is a set, adding the same container
  // twice has no effect.
  AddDuty: ({ watched }, { ListOPSContainerID }) => ListOPSContainerID?.forEach(id => watched.add(id)),
  DeleteDuty: ({ watched }, { ListOPSContainerID }) => ListOPSContainerID?.forEach(id => watched.delete(id)),
  UpdateDutyNote({ containers }, { OPSContainerID, DutyNote }) {
    const container = containers.find(container => container.OPSContainerID === OPSContainerID)
    if (!container) return refuse('Container không còn ở kho trực.')
    container.DutyNote = DutyNote
  },
  CompleteDuty(duty) {
    // A duty can be completed only while it has at least one container.
    if (!duty.watched.size) return refuse('Lệnh trực chưa có container nào.')
    duty.state = 2
    duty.record.ATA = now()
  },
}

/**
 * Takes the duty first and gives back a test for filter, so that one duty's set serves for all its
 * containers.
 */
const isWatched =
  ({ watched }: Duty) =>
  ({ OPSContainerID }: { OPSContainerID: number }) =>
    watched.has(OPSContainerID)

/** Duties in the yard. */
export const containerDuty: Operations = {
  Manager_MasterContainerDuty_List: ({
    body: { filter },
    tenant,
    account,
  }: Request<{ filter: { TypeOfViewID: number; DateFrom?: string; DateTo?: string } }>) => {
    const { TypeOfViewID, DateFrom = '', DateTo } = filter
    // Adds one day in milliseconds, so that the last day counts in full: midnight on 10 May gives
    // a limit of midnight on 11 May, which is itself excluded. Without DateTo there is no limit.
    const until = DateTo ? Date.parse(DateTo) + 86_400_000 : Infinity
    // The start is compared as text, which gives the right order only while both dates are written
    // in the same ISO form; the end is compared as a time.
    const duties = dutiesOf(tenant, account).filter(
      ({ state, record }) => state === TypeOfViewID && record.ETD! >= DateFrom && Date.parse(record.ETD!) < until,
    )
    return {
      Data: duties.map(duty => ({ ...duty.record, ListContainer: duty.containers.filter(isWatched(duty)) })),
      StatusOfCOTOMasterID: 111,
    }
  },

  Manager_MasterContainerDuty_TotalMaster: ({ tenant, account }) => {
    const count = (wanted: Duty['state']) => dutiesOf(tenant, account).filter(({ state }) => state === wanted).length
    return { TotalDutyNew: count(0), TotalOnDuty: count(1) }
  },

  Manager_MasterContainerDuty_ListContainer: ({
    body: { filter },
    tenant,
    account,
  }: Request<{ filter: { MasterDutyID: number } }>) => {
    const duty = dutiesOf(tenant, account).find(({ record }) => record.MasterID === filter.MasterDutyID)
    if (!duty) return refuse('Lệnh trực không còn tồn tại.')
    // The same test makes both lists, so each container lands in exactly one of them.
    const has = isWatched(duty)
    return {
      ListContainerNotDuty: duty.containers.filter(container => !has(container)),
      ListContainerHasDuty: duty.containers.filter(has),
    }
  },

  Manager_MasterContainerDuty_Action: ({ body: { filter }, tenant, account }: Request<{ filter: Change }>) => {
    const duties = dutiesOf(tenant, account)
    const duty = duties.find(({ record }) => record.MasterID === filter.MasterDutyID)
    if (!duty) return refuse('Lệnh trực không còn tồn tại.')
    // The full list of duties goes along because StartDuty has to look at the others. A change
    // that returns nothing is answered with an empty object.
    return changes[filter.Action](duty, filter, duties) ?? {}
  },

  Manager_MasterContainerDuty_ActionFiles: ({
    body,
    tenant,
    account,
  }: Request<{ OPSContainerID: number; files: PODFile[] }>) => {
    const container = dutiesOf(tenant, account)
      .flatMap(({ containers }) => containers)
      .find(({ OPSContainerID }) => OPSContainerID === body.OPSContainerID)
    if (!container) return refuse('Container không còn ở kho trực.')
    // A container keeps one photo: the last of the files replaces the earlier one, and an empty
    // list clears it.
    container.FilePath = body.files.at(-1)?.FilePath
    return {}
  },
}
