import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { TripPage } from '../use-managed-trip'

/** What moves a trip, or one of its stops, on or back. */
interface Step<Trip> {
  /** Tells it from others of the trip. */
  name: string
  /** Asked before. */
  question?: string
  title?: string
  takesAway?: boolean
  url: string
  /** Made when the user has agreed. */
  data: () => object
  done?: string
  /** Whether a record has it already, should the answer be lost; another status of the trip, if nothing is said. */
  shows?: (now: Trip) => unknown
}

/** Asks, posts, and reads the trip again. */
export async function takeStep<Trip extends object>(
  page: TripPage<Trip>,
  { name, question, title = 'Xác nhận', takesAway, url, data, done = 'Thao tác thành công !!!', shows }: Step<Trip>,
) {
  if (question && !(await dialogService.confirm({ title, message: question, takesAway }))) return
  if (await write(url, data(), { done, once: page.once(name, shows) })) await page.reload()
}
