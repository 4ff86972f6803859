import { Locale } from 'vant'
import enUS from 'vant/es/locale/lang/en-US'
import viVN from 'vant/es/locale/lang/vi-VN'
import { watchEffect } from 'vue'
import { language, months, text, weekdays } from '@/app/texts'

/** Sets the texts of the widgets to the language in force. Those of the calendar are the app's own. */
export function translateWidgets() {
  Locale.add({ vn: viVN, eng: enUS })
  Locale.add({ vn: { vanPullRefresh: { pulling: 'Kéo để làm mới', loosing: 'Thả để làm mới' } } })
  watchEffect(() =>
    Locale.use(language.value, {
      confirm: text('Calendar_OK'),
      cancel: text('Calendar_Cancel'),
      vanCalendar: {
        weekdays: weekdays.map(text),
        monthTitle: (year: number, month: number) => `${text(months[month - 1])} ${year}`,
      },
    }),
  )
}
