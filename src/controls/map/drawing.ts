import * as L from 'leaflet'
import 'leaflet/dist/leaflet.css'
import { outside } from '@/app/addresses'
import { apart } from './apart'
import { pin } from './pin'
import { roadText, type Road } from './route'
import type { Hop, RecordedTrack } from './track'
import type { LatLng, MapCircle, MarkerInfo, MarkerItem } from './types'

// All code that uses the map library is in this file, which is only loaded with the first map.

export function openMap(ground: HTMLElement, center: LatLng): L.Map {
  // `tolerance`: how many pixels a thumb may miss a road by.
  const map = L.map(ground, {
    center,
    zoom: 12,
    zoomControl: false,
    attributionControl: false,
    renderer: L.canvas({ tolerance: 12 }),
  })
  L.control.zoom({ position: 'bottomright', zoomInTitle: 'Phóng to', zoomOutTitle: 'Thu nhỏ' }).addTo(map)
  // Only after the map has been fitted to its markers: the tiles of the place that it opens with would be loaded in vain.
  requestAnimationFrame(() => ground.isConnected && L.tileLayer(outside.tiles).addTo(map))
  let isParting = false
  const part = () => {
    if (isParting) return
    isParting = true
    // Once for all markers that are added in the same frame.
    requestAnimationFrame(() => {
      isParting = false
      if (ground.isConnected) partMarkers(map)
    })
  }
  map.on('zoomend', part).on('layeradd', ({ layer }) => layer instanceof L.Marker && part())
  map.on('zoomanim', () => zooming.add(map)).on('zoomend', () => zooming.delete(map))
  return map
}

/** Moves markers apart that cover each other: a pin leans aside, with its tip on its place; a disc moves a little. */
function partMarkers(map: L.Map) {
  const markers: L.Marker[] = []
  map.eachLayer(layer => layer instanceof L.Marker && markers.push(layer))
  const heads = markers.map(marker => {
    const { iconSize, iconAnchor } = marker.getIcon().options as { iconSize: LatLng; iconAnchor: LatLng }
    const { x, y } = map.latLngToLayerPoint(marker.getLatLng())
    const height = iconAnchor[1] - iconSize[0] / 2
    return { place: [x, y] as LatLng, height, fixed: !!marker.options.zIndexOffset }
  })
  apart(heads).forEach(([x, y], i) => {
    const { style } = markers[i].getElement()!.querySelector<HTMLElement>('.pin')!
    if (heads[i].height) style.rotate = `${Math.atan2(x, -y)}rad`
    else style.translate = `${x}px ${y}px`
  })
}

const zooming = new WeakSet<L.Map>()

/**
 * Removes the map once the library no longer needs it: after the next frame, for which it may have planned to zoom or to
 * draw the roads again, and after a zoom that is under way.
 */
export const closeMap = (map: L.Map) =>
  void requestAnimationFrame(() => {
    if (zooming.has(map)) map.once('zoomend', () => closeMap(map))
    else map.remove()
  })

/** Makes an element for the map library, which would take a plain text as markup. */
function element(tag: string, className: string, ...children: (Node | string)[]): HTMLElement {
  const node = document.createElement(tag)
  node.className = className
  node.append(...children)
  return node
}

export function markerLayer(marker: MarkerItem, onTap: () => void): L.Layer {
  const { image, size, anchor } = pin(marker.icon, marker.color)
  const picture = Object.assign(new Image(...size), { src: image, alt: '' })
  const html = element('div', marker.animation ? 'pin bouncing' : 'pin', picture)
  if (marker.label) {
    const { text, fontWeight = '', fontSize = '' } = marker.label
    const label = html.appendChild(element('span', 'label', text))
    Object.assign(label.style, { fontWeight, fontSize })
  }
  if (marker.showTitle && marker.text) html.append(element('span', 'plate', marker.text))
  const icon = L.divIcon({ html, className: '', iconSize: size, iconAnchor: anchor })
  return L.marker(marker.position, {
    icon,
    title: marker.text || marker.dataItem?.title,
    zIndexOffset: marker.showTitle ? 1000 : 0,
  }).on('click', onTap)
}

/**
 * The info window of a marker. It stays below the buttons that cover the upper edge of the map, `covered` pixels high.
 */
export function infoWindow(
  { position, icon, color }: MarkerItem,
  { title, items = [] }: MarkerInfo,
  covered: number,
): L.Popup {
  const rows = items.flatMap(item => [element('dt', '', item.title), element('dd', '', item.text ?? '')])
  const content = element('div', 'info', element('b', '', title ?? ''), element('dl', '', ...rows))
  const room = {
    minWidth: 180,
    maxWidth: 280,
    autoPanPaddingTopLeft: L.point(12, covered + 12),
    autoPanPaddingBottomRight: L.point(12, 12),
  }
  return L.popup({ offset: [0, 10 - pin(icon, color).anchor[1]], ...room })
    .setLatLng(position)
    .setContent(content)
}

export const circleLayer = ({ position, radius }: MapCircle): L.Layer =>
  L.circle(position, {
    radius: radius || 1000,
    color: '#16759B',
    opacity: 0.8,
    weight: 2,
    fill: false,
    interactive: false,
  })

export const roadLayer = (road: Road): L.Layer =>
  L.polyline(road.path, { color: '#16759B', weight: 5, bubblingMouseEvents: false }).bindTooltip(
    element('span', '', roadText(road)),
    { sticky: true, className: 'road' },
  )

const trackStyles = {
  vehicle: { color: '#da3f04', weight: 2, dashArray: '4 6' },
  phone: { color: '#BA4A00', weight: 4, dashArray: '8 12' },
}

export function trackLayer(map: L.Map, { line, arrows }: RecordedTrack, isMobile = false): L.Layer {
  const style = trackStyles[isMobile ? 'phone' : 'vehicle']
  const heads = L.polygon([], {
    stroke: false,
    fillColor: '#BA4A00',
    fillOpacity: 1,
    fillRule: 'nonzero',
    smoothFactor: 0,
    interactive: false,
  })
  // Arrows keep their size on the screen: each zoom draws them anew, and each move those that come into view.
  const draw = () => void heads.setLatLngs(arrowHeads(map, arrows))
  heads.on('add', () => map.on('moveend', draw)).on('remove', () => map.off('moveend', draw))
  draw()
  return L.layerGroup([L.polyline(line, { ...style, lineCap: 'butt', interactive: false }), heads])
}

/** An arrow head in the middle of each hop, unless it would be too close to the one before. */
function arrowHeads(map: L.Map, hops: Hop[]): L.LatLng[][][] {
  const view = map.getPixelBounds()
  let before: L.Point | undefined
  return hops.flatMap(hop => {
    const [from, to] = hop.map(({ Lat, Lng }) => map.project([Lat, Lng]))
    const middle = from.add(to).divideBy(2)
    if (before && before.distanceTo(middle) < 24) return []
    before = middle
    if (!view.contains(middle)) return []
    const ahead = to.subtract(from).divideBy(from.distanceTo(to))
    const corner = (forward: number, aside: number) =>
      map.unproject(middle.add([ahead.x * forward - ahead.y * aside, ahead.y * forward + ahead.x * aside]))
    return [[[corner(6, 0), corner(-5, 5), corner(-5, -5)]]]
  })
}
