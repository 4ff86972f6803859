import { needsTap, openExternalUrl } from '@/device/links'
import type { OrderFiles, OrderPODConfig } from '@/records/files'
import type { ErrorReply } from '@/records/reply'
import { apiService } from '../api/api.service'
import { Failure } from '../api/failure'
import { attempt, unrefused } from '../api/read'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { loginService } from '../session/login.service'
import { mgr } from '../session/sign-in-client'

interface ReportToken {
  ReportToken: string
  /** The report service's base address. */
  domain: string
  username: string
}

/** Registers the signed-in user with the report service, which draws a trip's printed papers. */
export async function getReportToken(): Promise<ReportToken> {
  const auth = mgr.getUser()
  if (!auth) throw alreadyTold
  const { UserName: username = '', Email } = loginService.userInfo
  const domain = mgr.getReportDomain()
  const reply = await apiService
    .post<Partial<ReportToken> | undefined>(domain + apiService.url.Report.Register, {
      PlxToken: auth.HeaderKey.split(' ')[1],
      ServiceUrl: auth.Domain,
      Domain: auth.DomainName,
      Username: username,
      Email,
    })
    .catch((failure?: { Message?: string }) => {
      throw new Failure(failure?.Message || 'Unexpected error')
    })
  if (!reply?.ReportToken) throw new Failure(reply as ErrorReply | undefined)
  return { ...reply, ReportToken: reply.ReportToken, domain, username }
}

/**
 * Opens a printed paper in the system's browser: `layout` names its form, `recordID` the trip or document. `failed`
 * replaces the error popup.
 */
export async function openReport(layout: string, recordID: number, failed?: (error: unknown) => unknown) {
  const token = await attempt(getReportToken(), failed)
  if (!token) return
  if (needsTap() && !(await dialogService.confirm({ title: 'Thông báo', message: 'Mở tài liệu trong trang mới ?' })))
    return
  openExternalUrl(`${token.domain}#/${[layout, token.ReportToken, token.username, recordID].join('/')}`)
}

/** The orders of a container trip with their attached papers. */
export const getContMasterOrderFileList = async (masterID: number | string) =>
  unrefused(
    await apiService.call<OrderFiles[] | undefined>({
      url: apiService.url.DOD.Container_MasterOrderFileList_New,
      data: { masterID },
    }),
  ) ?? []

/** The papers that a delivery trip's orders ask for at each delivery point. */
export const getDistribution_DeliveryPODConfigList = async (masterID: number | string) =>
  unrefused(
    await apiService.call<OrderPODConfig[] | undefined>({
      url: apiService.url.DOD.Distribution_DeliveryPODConfigList,
      data: { masterID },
    }),
  ) ?? []
