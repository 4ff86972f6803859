export type Surface = OffscreenCanvas | HTMLCanvasElement

/** Makes a canvas that also works in a worker. Older iPhones only have one for the page itself. */
export const makeSurface = ({ width, height }: { width: number; height: number }): Surface =>
  typeof OffscreenCanvas === 'function'
    ? new OffscreenCanvas(width, height)
    : Object.assign(document.createElement('canvas'), { width, height })
