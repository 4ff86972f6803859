import { watch } from 'vue'
import type { Pages } from '@/flows/lists/use-pages'
import { attempt } from '@/services/api/read'
import { top, useVisit } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'

/**
 * Common to the lists of turns and of docks. Others change them at the same time, and so does the manager from other
 * screens.
 */
export function useBoard({ renew }: Pick<Pages<object>, 'renew'>) {
  const visit = useVisit()
  const settings = useSysSetting()
  const reload = () => attempt(renew())
  useRenewal(renew)
  watch(top, here => here === visit && void reload())
  return { settings: settings.value, rules: () => settings.ready.catch(() => useSysSetting().ready), reload }
}
