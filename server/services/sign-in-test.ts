/** The sign-in service's test installation, with the same accounts. */
export { default } from './sign-in.ts'
