/** The test installation knows the same people. */
export { default } from './sign-in.ts'
