import { reactive } from 'vue'
import { text } from '@/app/texts'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import PickDatePopup from './pick-date.popup.vue'

export interface DateQuestion {
  title?: string
  subTitle?: string
}

interface TimeQuestion extends DateQuestion {
  /** Takes the answer to the server while the question stays open; false and undefined keep it so. */
  save?: (time: Date) => Promise<object | boolean | undefined>
}

/** Another day at the same time of day; the first one at the present time. Undefined: none was chosen. */
export async function pickDate(value: Date | undefined, question?: DateQuestion): Promise<Date | undefined> {
  const from = value ?? new Date()
  const day = await pick({ day: from }, question, ({ day }) => day)
  const isOther = day && (!value || dates.toYYMMDD(day) !== dates.toYYMMDD(value))
  return isOther ? dates.getDateFrom2Date(day, from) : undefined
}

/** A day and the time on it. Undefined: none was chosen. */
export const pickDateTime = (value: Date, { save, ...question }: TimeQuestion = {}): Promise<Date | undefined> =>
  pick({ day: value, time: dates.toHM(value) }, question, async ({ day, time }) => {
    if (!time) return dialogService.deny('Vui lòng chọn giờ.')
    const [hours, minutes] = time.split(':').map(Number)
    const chosen = new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes)
    return !save || (await save(chosen)) ? chosen : false
  })

interface Picked {
  day: Date
  /** As "HH:mm", where it is asked for. */
  time?: string
}

async function pick(
  value: Picked,
  { title = text('Calendar_Title'), subTitle = text('Calendar_SubTitle') }: DateQuestion = {},
  take: (picked: Picked) => unknown,
) {
  const popupdata = reactive({ ...value, subTitle })
  const buttons = [
    { text: text('Calendar_Cancel') },
    { text: text('Calendar_OK'), main: true, onTap: () => take(popupdata) },
  ]
  return (await dialogService.popup({ title, body: PickDatePopup, popupdata, buttons }).closed) as Date | undefined
}
