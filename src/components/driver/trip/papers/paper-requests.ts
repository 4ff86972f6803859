import { VERSION_STRING } from '@/app/build'
import type { Params } from '@/app/states'
import type { PODFile, StoredPhoto } from '@/records/files'
import { apiService, type Call } from '@/services/api/api.service'
import { unpacked } from './packed'

/** For which stop, orders and containers papers are photographed. */
interface PapersOf {
  MasterID: number
  OPSLocationID: number
  /** Empty: the papers belong to the containers. */
  ListOrderID?: number[]
  ListOPSContainerID: number[]
}

export interface PaperPhoto extends StoredPhoto {
  TypeOfPODID?: number
  /** The numbers by which a photo of a container trip is deleted. */
  ListFileID?: number[]
  ListReferID?: number[]
  ListExternalID?: number[]
}

/** What the screen of papers by type was opened with. */
export function readPapersOf(params: Params) {
  const orders = unpacked<{ OrderID: number; OrderCode: string }>(params.orders)
  const containers = unpacked<{ ID: number; ContainerNo: string }>(params.opsContainers)
  const owner: PapersOf = {
    MasterID: Number(params.masterID),
    OPSLocationID: Number(params.currentLocationID),
    ListOPSContainerID: containers.map(({ ID }) => ID),
    ListOrderID: orders.map(({ OrderID }) => OrderID),
  }
  return { viewOnly: params.viewOnly === 'true', orders, containers, owner }
}

interface Place {
  LocationID: number
}

interface PaperRequests {
  list(owner: PapersOf): Call
  attach(files: PODFile[], owner: PapersOf, place: Place): Call
  remove(photo: PaperPhoto, owner: PapersOf, place: Place): Call
}

const { DOD } = apiService.url
const VersionString = VERSION_STRING
const versions = { Version: VERSION_STRING, VersionString }

/** The papers of a stop by their types, at a delivery trip and at a container trip. */
export const paperRequests: Record<'DI' | 'CO', PaperRequests> = {
  DI: {
    list: ({ MasterID, OPSLocationID, ListOrderID }) => ({
      url: DOD.Distribution_OPSDIPODFileByOrderList,
      data: { filter: { MasterID, OPSLocationID, ListOrderID } },
    }),
    attach: (files, { MasterID, OPSLocationID, ListOrderID }, { LocationID }) => ({
      url: DOD.Distribution_ActionPODFiles,
      data: { ActionType: 'add', MasterID, LocationID, OPSLocationID, ListOrderID, files, ...versions },
    }),
    remove: ({ ID }, { MasterID }, { LocationID }) => ({
      url: DOD.Distribution_ActionPODFile,
      data: { ActionType: 'delete', MasterID, LocationID, ID, item: '', ...versions },
    }),
  },
  CO: {
    list: ({ MasterID, ListOPSContainerID, ListOrderID }) => ({
      url: DOD.Container_ListPOD,
      data: { request: { MasterID, ListOPSContainerID, ListOrderID } },
    }),
    attach: (files, owner) => ({
      url: DOD.Container_ActionPOD,
      data: { files, request: { ActionType: 1, ...owner, VersionString } },
    }),
    remove: ({ ListFileID, ListReferID, ListExternalID }, { MasterID }) => ({
      url: DOD.Container_ActionPOD,
      data: { request: { ActionType: 2, MasterID, VersionString, ListFileID, ListReferID, ListExternalID } },
    }),
  },
}
