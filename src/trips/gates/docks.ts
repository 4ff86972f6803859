import { scanCode } from '@/flows/scan-code'
import type { ServerReply } from '@/records/reply'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import { act, type ActOptions } from '../actions'
import { offerScan } from './scan-again'

const title = 'Thông báo'

/** A stop with docks, of a trip of any kind. */
interface AtDocks {
  tenant: TenantSettings
  settings: SysSetting
  reload(): Promise<void>
  isInSight(): boolean
  trip: { ID: number }
  stop: { ID: number; LocationID: number }
}

type Check = 'checkDockQR' | 'checkDockQRAddAndInto'
type Pass = 'dockLoading' | 'dockLoadingQRAddAndInto' | 'dockEndQROutDock'
/** Posts an action on a trip of one kind. */
type Post<Action> = (
  trip: AtDocks['trip'],
  action: Action,
  fields: object,
  how: ActOptions,
) => Promise<ServerReply | undefined>

interface Passage<Action> {
  action: Action
  fields: { Barcode: string; InputInt1?: number }
  done?: string
  /** Scans another code after a refusal. The one that was refused may still be in the picture. */
  again: () => unknown
}

/** Posts that the vehicle goes into a dock, or out of it. Posting it twice changes nothing. */
export async function pass<Action>(
  session: AtDocks,
  post: Post<Action>,
  { action, fields, done, again }: Passage<Action>,
) {
  const { trip, stop, reload } = session
  const refusal = (error: string) => offerScan(session, markup(error), again)
  if (await post(trip, action, fields, { stop, done, refusal })) await reload()
}

const placeWord = ({ tenant }: AtDocks) => (tenant.IsRWQVixta ? 'kho' : 'dock')

/** The scans with which a vehicle goes into a dock and out of it, by the code that hangs there. */
export function dockScans(post: Post<Check | Pass>) {
  /**
   * First the server says which dock the code belongs to. With some tenants it registers the vehicle there at the same
   * time.
   */
  async function scanQRDockLoading(session: AtDocks, last?: string) {
    const { trip, stop, tenant, settings } = session
    const Barcode = await scanCode({ last })
    if (!Barcode) return
    const registers = tenant.IsRWQVixta || settings.IsDockMobileTruckScanQRToAddAndIntoDock
    const check = registers ? 'checkDockQRAddAndInto' : 'checkDockQR'
    const checked = await post(trip, check, { Barcode }, { stop, reads: true })
    if (!checked || !(await dialogService.confirm({ title, message: markup(checked.OutputString1 ?? '') }))) return
    await pass<Pass>(session, post, {
      ...(registers
        ? { action: 'dockLoadingQRAddAndInto', fields: { Barcode, InputInt1: checked.OutputInt1 } }
        : { action: 'dockLoading', fields: { Barcode } }),
      done: `Vào ${placeWord(session)} thành công !!!`,
      again: () => scanQRDockLoading(session, Barcode),
    })
  }

  async function scanQROutDockEnd(session: AtDocks, last?: string) {
    const Barcode = await scanCode({ last })
    if (!Barcode) return
    const done = `Ra ${placeWord(session)} thành công !!!`
    await pass<Pass>(session, post, {
      action: 'dockEndQROutDock',
      fields: { Barcode },
      done,
      again: () => scanQROutDockEnd(session, Barcode),
    })
  }

  return { scanQRDockLoading, scanQROutDockEnd }
}

export const { scanQRDockLoading, scanQROutDockEnd } = dockScans(act)
