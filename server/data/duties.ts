/*
 * Turns a driver's container trips in state "duty" into watches over containers at a depot. The
 * position of a trip among these decides its state, depot, start and number of containers, so
 * another order of the trips gives other duties.
 */
import type { DutyContainer, DutyOrder } from '../../src/records/container.ts'
import type { Account } from './accounts.ts'
import { byDriver } from './by-driver.ts'
import { containerTripsOf } from './container.ts'
import { depots } from './yard-day.ts'

export interface Duty {
  /** By the numbers of the lists: 0 new, 1 running, 2 completed. */
  state: 0 | 1 | 2
  /**
   * Its ID is that of the container trip it was made from.
   */
  record: DutyOrder
  /** All containers at the place. */
  containers: DutyContainer[]
  /** Of these, those that have been watched: by `OPSContainerID`. */
  watched: Set<number>
}

const hours = 3_600_000
const at = (milliseconds: number) => new Date(milliseconds).toISOString()
/**
 * Dealt out by position: one running, three new, four completed, and the ninth duty starts over.
 */
const states: Duty['state'][] = [1, 0, 0, 0, 2, 2, 2, 2]

function makeDuty(state: Duty['state'], i: number, trip: number, driver: Account): Duty {
  const depot = depots[i % depots.length]
  // The running duty began an hour ago. New ones at positions 1 to 3 start in 4, 8 and 12 hours;
  // the completed one at position 4 started 96 hours ago.
  const start = Date.now() + (state === 2 ? -24 * i : state === 0 ? 4 * i : -1) * hours
  // The list shrinks with the position and is empty from position 12 on.
  const containers = Array.from({ length: 12 - i }, (_, place): DutyContainer => {
    const id = trip * 100 + place
    return {
      ID: id,
      OPSContainerID: id,
      ContainerNo: `${['HLXU', 'TCLU', 'MSKU'][place % 3]}${5_100_400 + (id % 1000) * 7}`,
      PackingName: place % 3 ? "40' cao" : "20' thường",
      DutyNote: '',
      FilePath: '',
    }
  })
  // Nothing is watched on a new duty, the first two containers on a running one, and one to three
  // on a completed one: position 5 gives 1 + 2 = 3.
  return {
    state,
    containers,
    watched: new Set(
      containers.slice(0, state === 2 ? 1 + (i % 3) : state ? 2 : 0).map(({ OPSContainerID }) => OPSContainerID),
    ),
    record: {
      ID: trip,
      MasterID: trip + 50_000,
      MasterCode: `TR-${trip}`,
      DriverID: driver.driverID,
      DriverEmail: driver.email,
      LocationID: depot.id,
      LocationCode: depot.code,
      LocationAddress: depot.address,
      MasterNote1: i % 2 ? 'Kiểm tra seal mỗi hai giờ.' : '',
      ETD: at(start),
      ETA: at(start + 8 * hours),
      ATD: state ? at(start) : null,
      ATA: state === 2 ? at(start + 8 * hours) : null,
      QualityImage: 80,
      MaxImageSize: 2,
    },
  }
}

/** The drivers' duties in the yard. The costs of each are kept on a trip in state "duty". */
export const { seenBy: dutiesOf } = byDriver<Duty>('MobileDriverContainer', (tenant, driver) =>
  containerTripsOf(tenant, driver)
    .filter(({ state }) => state === 'duty')
    .map(({ record }, i) => makeDuty(states[i % states.length], i, record.ID, driver)),
)
