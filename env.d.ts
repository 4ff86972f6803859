/// <reference types="vite/client" />

/** Settings of a build; see the README. */
interface ImportMetaEnv {
  readonly [name: `VITE_${string}`]: string | undefined
}
