/** The tender platform's test installation. */
export { default } from './tender.ts'
