import { dialogService } from '@/services/dialogs/dialog.service'
import ChooseActionPopup from './choose-action.popup.vue'

export interface ActionSheet<Action = unknown> {
  title?: string
  /** A text above the choices. */
  hint?: string
  /** The caption of the button that chooses nothing; without it a tap beside the sheet does. */
  cancel?: string
  /** Runs the chosen action while the sheet stays open below. The sheet closes only if the action answers something. */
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
