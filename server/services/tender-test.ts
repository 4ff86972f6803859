/** The test platform takes the same. */
export { default } from './tender.ts'
