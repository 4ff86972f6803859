import { dialogService } from '@/services/dialogs/dialog.service'
import ChooseActionPopup from './choose-action.popup.vue'

export interface ActionSheet<Action = unknown> {
  title?: string
  /** A text above the choices. */
  hint?: string
  /** The caption of a button that closes the sheet. A tap beside the sheet closes it, too. */
  cancel?: string
  /** Runs the chosen action while the sheet stays open. The sheet closes only if the action answers something. */
  run?: (action: Action) => unknown
}

/**
 * Offers a few actions on a sheet in reach of the thumb, and answers the chosen one. A disabled one shows, but in grey.
 */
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
