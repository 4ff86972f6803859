/*
 * Counts taps in reactive state and decides when the first tap's timer ends: the flag is either
 * flipped, stored and passed to `mgr`, or left alone while the count starts over.
 */
import { reactive } from 'vue'
import { cookiesService } from '@/services/cookies.service'
import { mgr } from '@/services/sign-in-client'
import { loading } from '@/services/toast'

/** Seven taps within five seconds switch between the test and the production sign-in service. */
export function useEnvironmentSwitch() {
  const state = reactive({
    isAppTest: cookiesService.get('appConfigs', 'isAppTest') === true,
    count: 0,
    statusCount: '',
    onCount() {
      state.count++
      // Later taps do not extend the five seconds, as only the first starts the timer.
      if (state.count === 1) setTimeout(close, 5000)
      if (state.count >= 3 && state.count <= 7) state.statusCount = `${state.count} click`
    },
  })

  function close() {
    // The count must be exactly 7 at the end; an eighth tap in time prevents the switch.
    const flips = state.count === 7
    state.count = 0
    if (!flips) {
      state.statusCount = 'Reset 0 click'
      setTimeout(() => (state.statusCount = ''), 1000)
      return
    }
    state.isAppTest = !state.isAppTest
    state.statusCount = ''
    cookiesService.put('appConfigs', 'isAppTest', state.isAppTest)
    mgr.auth4.setIsAppTest(state.isAppTest)
    loading.show({ template: state.isAppTest ? 'Đang kích hoạt môi trường test!' : 'Đang kích hoạt môi trường prod!', timehide: 3000 })
  }

  return state
}
