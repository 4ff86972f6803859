import { VERSION_STRING } from '@/app/build'
import type { DutyOrder } from '@/records/container'
import type { PODFile } from '@/records/files'
import { apiService, type Call } from '@/services/api/api.service'
import { wrapped, write, type Making, type StepOptions, type WriteOptions } from '@/services/api/write'

const { DOD } = apiService.url

/** The kinds of duties that a list can ask for. */
export const dutyKind = { new: 0, running: 1, completed: 2 } as const

export interface DutyReply {
  Data?: DutyOrder[] | null
  /** The status of the running duty's trip. */
  StatusOfCOTOMasterID?: number
  IsMobileBackgroundGPS?: boolean
}

export const dutyList = (TypeOfViewID: number, window?: { DateFrom: Date; DateTo: Date }): Call => ({
  url: DOD.Manager_MasterContainerDuty_List,
  data: { filter: { TypeOfViewID, ...window } },
})

/**
 * Posts an action on a duty. Undefined: it was refused or failed, and the driver has been told. To add or remove the
 * same containers twice does no harm, so these actions need no `once`.
 */
export const actOnDuty = (
  Action: 'StartDuty' | 'AddDuty' | 'DeleteDuty' | 'CompleteDuty',
  { MasterID: MasterDutyID, DriverID }: DutyOrder,
  fields: object | Making,
  how?: StepOptions,
) =>
  write(
    DOD.Manager_MasterContainerDuty_Action,
    wrapped(fields, own => ({ filter: { Action, MasterDutyID, DriverID, ...own } })),
    how,
  )

export const noteOnDuty = ({ MasterID }: DutyOrder, OPSContainerID: number, DutyNote: string, how: WriteOptions) =>
  write(
    DOD.Manager_MasterContainerDuty_Action,
    {
      filter: {
        Action: 'UpdateDutyNote',
        OPSContainerID,
        MasterDutyID: MasterID,
        DutyNote,
        VersionString: VERSION_STRING,
      },
    },
    how,
  )

export const attachToContainer = (OPSContainerID: number, files: PODFile[]): Call => ({
  url: DOD.Manager_MasterContainerDuty_ActionFiles,
  data: { ActionType: 'add', OPSContainerID, files, VersionString: VERSION_STRING },
})
