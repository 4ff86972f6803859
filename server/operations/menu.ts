/*
 * Gives the side menu a fixed title for the fee view and stores a new avatar's path on the
 * account.
 */
import type { PODFile } from '../../src/records/files.ts'
import type { Operations } from '../tenant.ts'

/** What the side menu asks for. */
export const menu: Operations = {
  Mobile_Driver_Fee: () => ({ ViewName: 'Lương và thưởng' }),
  Mobile_ChangeDriverAvatar({ account, body }) {
    const { item } = body as { item: PODFile }
    account.image = item.FilePath
  },
}
