/** Whether a click has ended a selection: then it is no tap on the text. */
export const isSelecting = () => getSelection()?.isCollapsed === false
