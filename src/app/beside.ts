/** Starts what runs beside the screens. Each hangs itself on the session's events. */
export function installCompanions() {}
