/** The part of the decoder that the app uses. The package's own types do not describe it. */
declare module 'libheif-js/libheif-wasm/libheif-bundle.mjs' {
  interface HeifImage {
    get_width(): number
    get_height(): number
    /** Fills the pixels, and tells whether it could. */
    display(pixels: ImageData, done: (filled: ImageData | null) => void): void
  }
  export default function openDecoder(): { HeifDecoder: new () => { decode(file: ArrayBuffer): HeifImage[] } }
}
