import { attempt } from '@/services/api/read'
import { tellMissingFile } from '@/services/dialogs/missing-file'

type Task = (...given: never[]) => unknown

const never = new Promise<never>(() => {})

/**
 * A task whose code is loaded when it is first opened: a stop screen has some seventy of them, and most stops need two.
 * If the code can't be loaded, or the user has opened another screen in the meantime, the flow ends there, as with any
 * question.
 */
export function later<Module extends Record<Name, Task>, Name extends string>(load: () => Promise<Module>, name: Name) {
  let opening: Promise<unknown> | undefined
  // A second tap while the code is on its way opens nothing more.
  const open = (...given: never[]) =>
    (opening ??= attempt(load(), () => void tellMissingFile())
      .finally(() => (opening = undefined))
      .then(module => (module ? module[name](...given) : never)))
  return open as (...given: Parameters<Module[Name]>) => Promise<Awaited<ReturnType<Module[Name]>>>
}
