/** What the app uses of the decoder, whose package describes only its inner side. */
declare module 'libheif-js/libheif-wasm/libheif-bundle.mjs' {
  interface HeifImage {
    get_width(): number
    get_height(): number
    /** Fills the pixels, and tells whether it could. */
    display(pixels: ImageData, done: (filled: ImageData | null) => void): void
  }
  export default function openDecoder(): { HeifDecoder: new () => { decode(file: ArrayBuffer): HeifImage[] } }
}
