import { dialogService } from '@/services/dialogs/dialog.service'
import ChooseActionPopup from './choose-action.popup.vue'

export interface ActionSheet<Action = unknown> {
  title?: string
  /** What the user should know first. */
  hint?: string
  /** The caption of the button that chooses nothing; without it a tap beside the sheet does. */
  cancel?: string
  /** Goes the chosen way while the sheet stays open below; only what it answers closes the sheet. */
  run?: (action: Action) => unknown
}

/** A few ways to go on, on a sheet within reach of the thumb; answers the one that was taken. One that is disabled stays in its place. */
export async function chooseAction<Action extends { text: string; disabled?: boolean }>(
  actions: Action[],
  { title, hint, cancel, run }: ActionSheet<Action> = {},
): Promise<Action | undefined> {
  const buttons = cancel ? [{ text: cancel }] : undefined
  return (await dialogService.popup({
    title,
    body: ChooseActionPopup,
    popupdata: { hint, actions, run },
    buttons,
    sheet: true,
  }).closed) as Action | undefined
}
