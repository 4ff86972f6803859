import { watch } from 'vue'
import type { Pages } from '@/flows/lists/use-pages'
import { attempt } from '@/services/api/read'
import { top, useVisit } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'

/** What the lists of turns and docks have in common: others change them, and the manager does from elsewhere. */
export function useBoard({ renew }: Pick<Pages<object>, 'renew'>) {
  const visit = useVisit()
  const settings = useSysSetting()
  const reload = () => attempt(renew())
  useRenewal(renew)
  watch(top, here => here === visit && void reload())
  return { settings: settings.value, rules: () => settings.ready.catch(() => useSysSetting().ready), reload }
}
