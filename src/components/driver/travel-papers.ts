import { chooseAction } from '@/flows/ask'

export interface MenuAction {
  text: string
  run: () => unknown
}

/**
 * The menu's entry for papers that the driver has to show on the road. A single paper opens without a list before it.
 */
export const papersEntry = (papers: MenuAction[]): MenuAction[] =>
  papers.length > 1
    ? [{ text: 'Giấy tờ đi đường', run: async () => (await chooseAction(papers, { cancel: 'Hủy' }))?.run() }]
    : papers
