import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { ifStill, type TripPage } from '../use-managed-trip'

/** A step that moves a trip, or one of its stops, on or back. */
interface Step<Trip> {
  /** The name of the step, unique within the trip. */
  name: string
  /** The question before the step. */
  question?: string
  title?: string
  takesAway?: boolean
  url: string
  /** The body of the post, made from the trip's newest record once the user has agreed. */
  data: (page: TripPage<Trip>) => object
  done?: string
  /** Whose status others may have changed; by default that of the trip. */
  what?: string
}

/** Takes a step after a question, and reads the trip again. */
export async function takeStep<Trip extends object>(
  page: TripPage<Trip>,
  { name, question, title = 'Xác nhận', takesAway, url, data, done = 'Thao tác thành công !!!', what }: Step<Trip>,
) {
  if (question && !(await dialogService.confirm({ title, message: question, takesAway }))) return
  const once = { subject: `${name} of ${page.kind} ${page.id}` }
  if (await write(url, ifStill(page, data, what), { done, once })) await page.reload()
}
