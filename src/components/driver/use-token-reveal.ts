import { onScopeDispose, reactive } from 'vue'
import { openLayer } from '@/services/layers'
import { noti_token } from '@/services/push-token'
import TokenPopup from './push-token.popup.vue'

/** Seven taps within five seconds show the phone's push token, for whoever looks into missing messages. */
export function useTokenReveal() {
  const taps = reactive({ count: 0, text: '', onCount })
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  function onCount() {
    taps.count++
    if (taps.count === 1) timer = setTimeout(close, 5000)
    if (taps.count >= 3 && taps.count <= 7) taps.text = `${taps.count} click`
  }

  function close() {
    if (taps.count === 7) showToken()
    else taps.text = 'Reset 0 click'
    taps.count = 0
    setTimeout(() => taps.count || (taps.text = ''), 1000)
  }

  return taps
}

const showToken = () =>
  openLayer('alert', { title: 'FCM Token', body: TokenPopup, popupdata: { token: noti_token }, buttons: [{ text: 'OK', main: true }] })
