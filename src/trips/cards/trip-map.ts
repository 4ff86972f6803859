import type { MarkerColor, MarkerIcon } from '@/controls/map/pin'
import type { GpsTrackRequest } from '@/controls/map/track'
import type { LatLng, MarkerInfo, MarkerItem } from '@/controls/map/types'
import { stopStatus, type COTOLocation } from '@/records/container'
import type { DITOLocation } from '@/records/distribution'
import { when, type Point } from '@/services/values'
import type { CardLine, CardStop } from './trip-card'

/** A stop as the map shows it. Every role has icons and colours of its own. */
export interface MapStop extends Point, Pick<MarkerItem, 'icon' | 'color' | 'label'> {
  /** Shown when the marker is tapped. */
  info?: MarkerInfo
}

/** The trip's vehicle. It is drawn where its track ends. */
export interface MapVehicle {
  plate: string
  icon: MarkerIcon
  color: MarkerColor
  track?: GpsTrackRequest
}

/** A stop without coordinates, or at 0, is not drawn on the map, and the road leaves it out. */
export const isLocated = ({ Lat, Lng }: Point) => (Lat ?? 0) > 0 && (Lng ?? 0) > 0
export const placeOf = ({ Lat, Lng }: Point): LatLng => [Lat!, Lng!]

/** Each marker has the stop's number in the trip, even if stops before it are not drawn. */
export const stopMarkers = (stops: MapStop[]): MarkerItem[] =>
  stops.flatMap(({ info, icon, color, label, ...point }, i) =>
    isLocated(point) ? { id: i + 1, position: placeOf(point), icon, color, label, dataItem: info } : [],
  )

export const vehicleMarker = ({ plate, icon, color }: MapVehicle, place: Point): MarkerItem => ({
  position: placeOf(place),
  icon,
  color,
  text: plate,
  showTitle: true,
  dataItem: { title: plate },
})

/** The texts that show when a stop's marker is tapped. `kind` is for the roles that are told the kind of stop. */
export const stopInfo = (
  { LocationCode, LocationName }: { LocationCode?: string; LocationName: string },
  time: string,
  kind?: string,
): MarkerInfo => ({
  title: LocationCode,
  items: [
    { title: 'Địa điểm', text: LocationName },
    ...(kind === undefined ? [] : [{ title: 'Loại', text: kind }]),
    { title: 'Thời gian', text: time },
  ],
})

/** A stop in the list below the map, with the texts about its times. */
export const listedStop = (stop: DITOLocation, times: CardLine[]): CardStop => ({
  key: stop.ID,
  kind: stop.IsStock ? 'stock' : 'delivery',
  name: stop.LocationName,
  address: stop.LocationAddress,
  lines: [...when(!isLocated(stop), { text: 'Chưa có tọa độ', warning: true }), ...times],
})

const containerStopColours: Record<number, MarkerColor> = {
  [stopStatus.arrived]: 'brown',
  [stopStatus.loading]: 'yellow',
  [stopStatus.loaded]: 'yellow',
  [stopStatus.left]: 'deepblue',
}
export const containerStopColour = ({ COTOLocationStatusID: status }: Pick<COTOLocation, 'COTOLocationStatusID'>) =>
  containerStopColours[status] ?? 'orange'

const vessel = 950
/** Colours by the trip's `StatusID`: waiting, at the warehouse, gone from there, delivering, delivered, picking up. */
const vehicleColours: Record<number, MarkerColor> = {
  1: 'orange',
  2: 'brown',
  3: 'deepgreen',
  4: 'yellow',
  5: 'deepblue',
  8: 'teal',
}

export const vehicleLook = ({
  TypeOfVehicleID,
  StatusID,
}: {
  TypeOfVehicleID?: number
  StatusID?: number
}): Pick<MapVehicle, 'icon' | 'color'> => ({
  icon: Number(TypeOfVehicleID) === vessel ? 'NewWaterWay' : 'NewTruck',
  color: vehicleColours[StatusID ?? 0] ?? 'orange',
})
