import { dialogService } from '@/services/dialogs/dialog.service'
import ChooseActionPopup from './choose-action.popup.vue'

export interface ActionSheet {
  title?: string
  /** The caption of the button that chooses nothing; without it a tap beside the sheet does. */
  cancel?: string
}

/** A few ways to go on, on a sheet within reach of the thumb; answers the one that was taken. */
export async function chooseAction<Action extends { text: string }>(actions: Action[], { title, cancel }: ActionSheet = {}): Promise<Action | undefined> {
  const buttons = cancel ? [{ text: cancel }] : undefined
  return (await dialogService.popup({ title, body: ChooseActionPopup, popupdata: { actions }, buttons, sheet: true }).closed) as Action | undefined
}
