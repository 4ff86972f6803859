import { serviceStatus } from '@/records/service-tasks'

const { planned, running, warning, completed, rejected } = serviceStatus

/** The colours of tasks and papers, by their status. */
export const serviceColours: Record<number, string> = {
  [planned]: '#52636f',
  [running]: '#0e6f96',
  [warning]: '#985a00',
  [completed]: '#187a42',
  [rejected]: '#c02c1a',
}
