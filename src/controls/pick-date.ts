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
  /** Sends the answer to the server. The question stays open meanwhile, and also after false or undefined. */
  save?: (time: Date) => Promise<object | boolean | undefined>
}

/**
 * Asks for a day, and answers it with the time of the former value, or with the present time if there was none.
 * Undefined: the user has chosen no other day.
 */
export async function pickDate(value: Date | undefined, question?: DateQuestion): Promise<Date | undefined> {
  const from = value ?? new Date()
  const day = await pick({ day: from }, question, ({ day }) => day)
  const isOther = day && (!value || dates.toYYMMDD(day) !== dates.toYYMMDD(value))
  return isOther ? dates.getDateFrom2Date(day, from) : undefined
}

/** Asks for a day and a time. Undefined: the user has chosen none. */
export const pickDateTime = (value: Date, { save, ...question }: TimeQuestion = {}): Promise<Date | undefined> =>
  pick({ day: value, time: dates.toHM(value) }, question, async ({ day, time }) => {
    const [hours, minutes] = time!.split(':').map(Number)
    const chosen = new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes)
    return !save || (await save(chosen)) ? chosen : false
  })

interface Picked {
  day: Date
  /** As "HH:mm"; absent if only a day is asked for. */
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
