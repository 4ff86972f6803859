import type { PODFile, StoredPhoto } from '../../../src/records/files.ts'
import { stopKind } from '../../../src/records/distribution.ts'
import { findContainerTrip, siteContainerTrips } from '../../data/container.ts'
import { customerTrip } from '../../data/customer-trips.ts'
import { findTrip, siteTrips, tripsOf } from '../../data/distribution.ts'
import { shiftsOf } from '../../data/rental-shifts.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'
import { storedFiles } from './files.ts'

/** A photo of a trip, or of the papers at one of its stops. */
interface Photo extends StoredPhoto {
  ID: number
  album: string
  IsPODComplete?: boolean
  TypeOfPODID?: number
  /** The orders that it was taken for; all of the stop when there are none. */
  orders?: number[]
  /** Of a container trip. */
  containers?: number[]
}

/** Every photo of the tenant, and the albums that have been opened. */
const shelf = () => ({ photos: [] as Photo[], opened: new Set<string>() })

export interface Change {
  ActionType: 'add' | 'delete'
  MasterID: number | string
  OPSLocationID?: number | string
  /** With the photo of an odometer: of a rented truck at the start of its shift (1) or the end (2), else the stop of a container trip. */
  ReferTempID?: number
  /** The photo to delete. */
  ID?: number
  item?: PODFile | ''
  files?: PODFile[]
  ListOrderID?: number[]
  ListOPSContainerID?: number[]
  /** 1: the goods that a customer gives back. */
  DataTypeID?: number
}

const ofOrder =
  (order: number) =>
  ({ orders }: Photo) =>
    !!orders?.includes(order)

/** One kind of photos: an album for each trip or stop, which begins with samples, unless `startsEmpty`. */
export function albums(
  kind: string,
  samples: string[],
  startsEmpty = (_trip: number, _stop: number, _tenant: Tenant): boolean => false,
) {
  function open({ tenant, origin }: Pick<Request, 'tenant' | 'origin'>, trip: number | string, stop?: number | string) {
    const { photos, opened } = tenant.data(shelf)
    const album = [kind, trip, stop].join('-')
    const add = (AttachmentFile: string, more?: Pick<Photo, 'TypeOfPODID' | 'orders' | 'containers'>) =>
      void photos.push({
        ID: (photos.at(-1)?.ID ?? 5000) + 1,
        album,
        AttachmentFile,
        IsPODComplete: Number(stop) % 2 === 0,
        ...more,
      })
    if (!opened.has(album) && !startsEmpty(Number(trip), Number(stop), tenant))
      samples.forEach((name, i) => add(`${origin}/dev/files/sample/${name}-${stop ?? trip}-${i + 1}.jpg`))
    opened.add(album)
    return { add, photos: photos.filter(photo => photo.album === album) }
  }

  function change(request: Request<Change>) {
    const {
      ActionType,
      MasterID,
      OPSLocationID,
      ID,
      item,
      files,
      ListOrderID: orders = [],
      ListOPSContainerID: containers,
    } = request.body
    const trip = findTrip(request, MasterID)?.record
    if (trip?.IsMobileConstraintPODImageLockedMaster) return { Error: 'Chuyến đã khóa, không thể thay đổi hình ảnh.' }
    if (ActionType === 'delete') {
      const { photos } = request.tenant.data(shelf)
      const place = photos.findIndex(photo => photo.ID === ID)
      if (place < 0) return { Error: 'Hình ảnh không còn tồn tại.' }
      const [{ orders = [], album }] = photos.splice(place, 1)
      const stop = trip?.ListLocation.find(({ ID }) => ID === Number(OPSLocationID))
      if (stop && !photos.some(photo => photo.album === album)) stop.IsPODUploaded = false
      // An order without photos has no papers any more.
      for (const line of trip?.ListGroupProduct ?? [])
        if (orders.includes(line.OrderID)) line.HasUpload = photos.some(ofOrder(line.OrderID))
      return {}
    }
    const { add } = open(request, MasterID, OPSLocationID)
    for (const { FilePath, TypeOfPODID } of files ?? [item as PODFile]) {
      // A paper of a type has a record for each order.
      for (const own of TypeOfPODID && orders.length ? orders.map(order => [order]) : [orders])
        add(FilePath, { TypeOfPODID, orders: own, containers })
    }
    const stop = trip?.ListLocation.find(location => location.ID === Number(OPSLocationID))
    const mark = request.body.DataTypeID === 1 ? 'HasUploadPODReturn' : 'HasUpload'
    for (const line of trip?.ListGroupProduct ?? []) line[mark] ||= orders.includes(line.OrderID)
    // One tenant wants the papers of every order.
    if (stop)
      stop.IsPODUploaded =
        request.tenant.id !== 'meridox' ||
        trip!.ListGroupProduct.every(line => line.CATLocationToID !== stop.LocationID || line.HasUpload)
    return {}
  }

  const list = (request: Request<{ masterID: number | string; opsLocationID?: number | string }>) =>
    open(request, request.body.masterID, request.body.opsLocationID).photos

  return { list, change }
}

const ofTrip = ['hinh-chuyen', 'niem-phong', 'thung-xe']
const ofPapers = ['phieu-giao-hang', 'bien-ban']
const tripWith = (tenant: Tenant, id: number) =>
  siteTrips(tenant).find(({ record }) => record.ID === id) ??
  siteContainerTrips(tenant).find(({ record }) => record.ID === id)
/** Of a trip that begins after the server's start there are only the photos that its driver takes. */
const isFresh = (id: number, _: number, tenant: Tenant) => tripWith(tenant, id)?.isFresh === true
const trip = albums('trip', ofTrip, (id, ...place) => id % 3 === 1 || isFresh(id, ...place))
export const photosOfTrip = (request: Request, id: number) => trip.list({ ...request, body: { masterID: id } })
/** Whether the trip's record says that a stop has no papers yet. */
const hasNoPapers = (trip: number, stop: number, tenant: Tenant) =>
  tripWith(tenant, trip)?.record.ListLocation.some(({ ID, IsPODUploaded }) => ID === stop && !IsPODUploaded) === true
const delivery = albums('delivery', ofPapers, hasNoPapers)
const pickUp = albums('pick-up', ['phieu-xuat-kho'])
const containerTrip = albums('container trip', ofTrip, isFresh)
const container = albums('container', ofPapers, hasNoPapers)

/** The odometer of a rented truck, at the start of its shift and at the end. */
const odometer = { 1: albums('odometer, start', ['km-bat-dau']), 2: albums('odometer, end', ['km-ket-thuc']) }

function odometerPhotos(request: Request<{ masterID: number | string; typeID: 0 | 1 | 2 }>) {
  const { typeID, masterID } = request.body
  const asked = typeID ? [odometer[typeID]] : Object.values(odometer)
  const shift = request.tenant.data(shiftsOf).find(({ record }) => record.ID === Number(masterID))?.record
  const { KMStart, KMEnd } = shift ?? { KMStart: 45_210, KMEnd: 45_398 }
  return asked.flatMap(({ list }) => list(request)).map(photo => ({ ...photo, KMStart, KMEnd }))
}

/** The places of QR codes, transfers by order, and signatures by place. */
const qr = albums('qr', [])
const transfer = albums('transfer', [])
const signature = albums('signature', ['chu-ky'])
/** What proves a cash advance, by stop. */
const advance = albums('advance', [])
export const advancePhotos = (request: Request, stop: number) => advance.list({ ...request, body: { masterID: stop } })

export const isFor = (orders: number[]) => (photo: Photo) =>
  !photo.orders?.length || photo.orders.some(order => orders.includes(order))

interface OfStop {
  MasterID: number
  OPSLocationID: number
}

/** The code that the pictures of the running trip show. One of a few kilobytes is too small for any. */
function readTripCode({ tenant, account, body }: Request<{ url: string }>) {
  const size = tenant.data(storedFiles).get(decodeURIComponent(body.url.split('/').pop()!))?.size ?? 0
  return size < 20_000 ? '' : tripsOf(tenant, account).find(({ state }) => state === 'running')?.record.Code
}

/** The papers of all stops of a trip that its driver has reached. */
const papersOf =
  <Trip extends { record: { ListLocation: { ID: number; DateCome?: unknown }[] } }>(
    { list }: ReturnType<typeof albums>,
    find: (request: Request, id: string) => Trip | undefined,
  ) =>
  ({ body: { masterID }, ...request }: Request<{ masterID: string }>) => {
    const stops = find({ ...request, body: {} }, masterID)?.record.ListLocation.filter(({ DateCome }) => DateCome) ?? []
    return stops.flatMap(({ ID }) => list({ ...request, body: { masterID, opsLocationID: ID } }))
  }

/** A customer sees those of the stops where he has goods, but for the papers of others' orders. */
function customersPapers({ body, ...request }: Request<{ masterID: string; orderID?: string }>) {
  const trip = findTrip(request as Request, body.masterID)
  if (!trip) return []
  const own = customerTrip(request.tenant, trip, Number(body.orderID))
  const isOwn = isFor(own.ListGroupProduct.map(({ OrderID }) => OrderID))
  return own.ListLocation.filter(({ DateCome, LocationType }) => DateCome && LocationType !== stopKind.stand)
    .flatMap(({ ID }) => delivery.list({ ...request, body: { masterID: body.masterID, opsLocationID: ID } }))
    .filter(isOwn)
}

export const photos: Operations = {
  Manager_Distribution_PODFileList: papersOf(delivery, findTrip),
  Manager_Container_PODFileList: papersOf(container, findContainerTrip),
  Customer_Item_Distribution_PODFileList: customersPapers,
  Customer_Truck_PODFileList: customersPapers,
  Customer_Container_PODFileList: papersOf(container, findContainerTrip),
  App_OcrTripCode: readTripCode,
  /** With the `ViewType` "MasterOrder" the photos of the order from all stops. */
  Distribution_PODFileByOrderList({ body, ...request }: Request<OfStop & { OrderID: number; ViewType?: string }>) {
    if (body.ViewType === 'MasterOrder') return request.tenant.data(shelf).photos.filter(ofOrder(body.OrderID))
    return delivery
      .list({ ...request, body: { masterID: body.MasterID, opsLocationID: body.OPSLocationID } })
      .filter(isFor([body.OrderID]))
  },
  Distribution_OPSDIPODFileByOrderList: ({
    body: { filter },
    ...request
  }: Request<{ filter: OfStop & { ListOrderID: number[] } }>) =>
    delivery
      .list({ ...request, body: { masterID: filter.MasterID, opsLocationID: filter.OPSLocationID } })
      .filter(isFor(filter.ListOrderID)),
  Distribution_QRcodeFileList: ({ body, ...request }: Request<{ LocationID: number }>) =>
    qr.list({ ...request, body: { masterID: body.LocationID } }),
  Distribution_ActionQRcodeFiles: ({ body, ...request }: Request<Change & { LocationID: number }>) =>
    qr.change({ ...request, body: { ...body, MasterID: body.LocationID } }),
  Distribution_DICOD_FileList: ({ body, ...request }: Request<{ OrderID: number }>) =>
    transfer.list({ ...request, body: { masterID: body.OrderID } }),
  Distribution_DICOD_FileAction: ({ body, ...request }: Request<Change & { OrderID: number }>) =>
    transfer.change({ ...request, body: { ...body, MasterID: body.OrderID, OPSLocationID: undefined } }),
  Distribution_CODAdvance_FileList: ({ body, ...request }: Request<{ OPSLocationID: number }>) =>
    advance.list({ ...request, body: { masterID: body.OPSLocationID } }),
  Distribution_CODAdvance_FileAction: ({ body, ...request }: Request<Change>) =>
    advance.change({ ...request, body: { ...body, MasterID: body.OPSLocationID!, OPSLocationID: undefined } }),
  Distribution_LocationFileList: ({ body, ...request }: Request<{ locationID: number }>) =>
    signature.list({ ...request, body: { masterID: body.locationID } }),

  Distribution_MasterFileList: trip.list,
  Distribution_ActionMasterFile: (request: Request<Change>) =>
    (odometer[request.body.ReferTempID as 1 | 2] ?? trip).change(request),
  Distribution_ActionMasterFiles: trip.change,
  Distribution_MasterRentalFileList: odometerPhotos,
  Distribution_PODFileList: delivery.list,
  Distribution_ActionPODFile: delivery.change,
  Distribution_ActionPODFiles: delivery.change,
  Distribution_PODPickupFileList: pickUp.list,
  Distribution_ActionPODPickupFile: pickUp.change,
  Distribution_ActionPODPickupFiles: pickUp.change,

  Container_MasterFileList: containerTrip.list,
  Container_ActionMasterFile: containerTrip.change,
  Container_ActionMasterFiles: containerTrip.change,
  Container_PODFileList: container.list,
  Container_ActionPODFile: container.change,
  Container_ActionPODFiles: container.change,
}
