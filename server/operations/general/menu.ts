import type { PODFile } from '../../../src/records/files.ts'
import type { Operations, Request } from '../../tenant.ts'

/** What the side menu asks for. */
export const menu: Operations = {
  Mobile_ChangeDriverAvatar: ({ account, body }: Request<{ item: PODFile }>) =>
    void (account.image = body.item.FilePath),
}
