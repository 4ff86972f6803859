import { watch } from 'vue'
import type { Pages } from '@/flows/lists/use-pages'
import { attempt } from '@/services/api/read'
import { top, useVisit } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'

/**
 * Settings and reloading for the lists of turns and of docks. A list is read again whenever its screen comes back into
 * sight, because others, and the manager on other screens, change it as well.
 */
export function useBoard({ renew }: Pick<Pages<object>, 'renew'>) {
  const visit = useVisit()
  const settings = useSysSetting()
  const read = useRenewal(renew)
  const reload = () => attempt(read(), undefined, { reads: true })
  watch(top, here => here === visit && void reload())
  return { settings: settings.value, rules: settings.present, reload }
}
