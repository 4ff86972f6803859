import { screen } from '@testing-library/dom'
import type { UserEvent } from '@testing-library/user-event'

/** Chooses a time as "HH:mm" in the `TimeField` of this label. */
export async function chooseTime(user: UserEvent, label: string, time: string) {
  const [hours, minutes] = time.split(':')
  await user.selectOptions(await screen.findByLabelText(`${label}: giờ`), hours)
  await user.selectOptions(screen.getByLabelText(`${label}: phút`), minutes)
}
