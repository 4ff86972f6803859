export type Surface = OffscreenCanvas | HTMLCanvasElement

/** Something to draw on, in a worker too. Older iPhones have it only on the page itself. */
export const makeSurface = ({ width, height }: { width: number; height: number }): Surface =>
  typeof OffscreenCanvas === 'function'
    ? new OffscreenCanvas(width, height)
    : Object.assign(document.createElement('canvas'), { width, height })
