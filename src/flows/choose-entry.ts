import { dialogService } from '@/services/dialog.service'
import ChooseEntryPopup from './choose-entry.popup.vue'

export interface EntrySheet {
  title?: string
  /** The caption of the button that chooses nothing; without it a tap beside the sheet does. */
  cancel?: string
}

/** A few ways to go on, on a sheet within reach of the thumb. Undefined: none was taken. */
export async function chooseEntry<Value>(entries: [text: string, value: Value][], { title, cancel }: EntrySheet = {}): Promise<Value | undefined> {
  const sheet = dialogService.popup({
    title,
    body: ChooseEntryPopup,
    popupdata: { entries },
    buttons: cancel ? [{ text: cancel }] : undefined,
    sheet: true,
  })
  return (await sheet.closed) as Value | undefined
}
