import { reactive } from 'vue'
import { text } from '@/app/texts'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import PickDatePopup from './pick-date.popup.vue'

export interface DateQuestion {
  title?: string
  subTitle?: string
}

/** Another day at the same time of day. Undefined: none was chosen. */
export async function pickDate(value: Date, { title = text('Calendar_Title'), subTitle = text('Calendar_SubTitle') }: DateQuestion = {}): Promise<Date | undefined> {
  const popupdata = reactive({ subTitle, day: value })
  const buttons = [{ text: text('Calendar_Cancel') }, { text: text('Calendar_OK'), main: true, onTap: () => popupdata.day }]
  const day = (await dialogService.popup({ title, body: PickDatePopup, popupdata, buttons }).closed) as Date | undefined
  return day && dates.toYYMMDD(day) !== dates.toYYMMDD(value) ? dates.getDateFrom2Date(day, value) : undefined
}
