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
  /** A text on the marker. */
  label?: { text: string; fontWeight?: string; fontSize?: string }
  /** A text under the marker, such as a vehicle's plate. It only shows with `showTitle`. */
  text?: string
  showTitle?: boolean
  /** Bounces until it is changed. */
  animation?: boolean
  /** The content of the info window, unless one of the next two functions gives it. */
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
  /** In metres; 1000 if absent or 0. */
  radius?: number
}

export interface MapButton {
  /** The name of an icon of the widget library. */
  icon?: string
  text?: string
  /** Names the button for a screen reader, if it has an icon but no text. */
  name?: string
  onClick(): void
}
