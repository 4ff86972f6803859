import type { MarkerColor, MarkerIcon } from './pin'

export type LatLng = [lat: number, lng: number]

export interface MarkerInfo {
  title?: string
  items?: { title: string; text?: string }[]
}

export interface MarkerItem {
  id?: number
  position: LatLng
  /** Without a layer the marker always shows. */
  layer?: string | null
  icon?: MarkerIcon
  color?: MarkerColor
  /** Stands on the marker. */
  label?: { text: string; fontWeight?: string; fontSize?: string }
  /** Stands under the marker, with `showTitle`: a vehicle's plate. */
  text?: string
  showTitle?: boolean
  /** Bounces until it is changed. */
  animation?: boolean
  /** What the info window shows, unless one of the next two answers it. */
  dataItem?: MarkerInfo
  markerInfo?(marker: MarkerItem): MarkerInfo
  markerInfoAsync?(marker: MarkerItem): Promise<MarkerInfo>
  onClick?(marker: MarkerItem): void
}

export interface MapLayer {
  name: string
  /** The caption in the layer chooser. */
  text: string
  isShowed: boolean
}

export interface MapCircle {
  position: LatLng
  /** Metres; 1000 when left out or 0. */
  radius?: number
}

export interface MapButton {
  /** The name of an icon of the widget library. */
  icon?: string
  text?: string
  /** What the icon means, where it stands alone. */
  name?: string
  onClick(): void
}
