type Task = (...given: never[]) => unknown

/** A task whose code is loaded when it is first opened: a stop screen has some seventy of them, and most stops need two. */
export function later<Module extends Record<Name, Task>, Name extends string>(load: () => Promise<Module>, name: Name) {
  let opening: Promise<unknown> | undefined
  // A second tap while the code is on its way opens nothing more.
  const open = (...given: never[]) => (opening ??= load().finally(() => (opening = undefined)).then(module => module[name](...given)))
  return open as (...given: Parameters<Module[Name]>) => Promise<Awaited<ReturnType<Module[Name]>>>
}
