import { useSevenTaps } from '@/flows/seven-taps'
import { openLayer } from '@/services/dialogs/layers'
import { noti_token } from '@/shell/messages/push-token'
import TokenPopup from './push-token.popup.vue'

/** Shows the phone's push token, to find out why messages don't arrive. */
export const useTokenReveal = () =>
  useSevenTaps(
    () =>
      void openLayer('alert', {
        title: 'FCM Token',
        body: TokenPopup,
        popupdata: { token: noti_token },
        buttons: [{ text: 'OK', main: true }],
      }),
  )
