/*
 * Seven taps flip the stored choice of service, pass it to the sign-in client at once and announce
 * it in a toast.
 */
import { ref } from 'vue'
import { useSevenTaps } from '@/flows/seven-taps'
import { cookiesService } from '@/services/storage/cookies.service'
import { mgr } from '@/services/session/sign-in-client'
import { loading } from '@/services/dialogs/toast'

/** Switches between the test and the production sign-in service. */
export function useEnvironmentSwitch() {
  // Only a stored `true` selects the test service; with nothing stored it is production.
  const isAppTest = ref(cookiesService.get('appConfigs', 'isAppTest') === true)
  const taps = useSevenTaps(() => {
    taps.text = ''
    isAppTest.value = !isAppTest.value
    cookiesService.put('appConfigs', 'isAppTest', isAppTest.value)
    mgr.auth4.setIsAppTest(isAppTest.value)
    loading.show({
      template: isAppTest.value ? 'Đang kích hoạt môi trường test!' : 'Đang kích hoạt môi trường prod!',
      timehide: 3000,
    })
  })
  return { isAppTest, taps }
}
