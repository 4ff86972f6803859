/*
 * Resolves a title to display text: a string passes through, a key is looked up, and a missing
 * title gives ''.
 */
import type { Title } from './states'
import { text } from './texts'

export const titleText = (title: Title = '') => (typeof title === 'string' ? title : text(title.key))
