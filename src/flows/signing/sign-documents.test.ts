/*
 * Signs documents in the mounted app as a customer, from the list to the success message, and
 * checks the requests that go out. The server's answers must be set before `signDocuments` starts,
 * as the list is asked for first.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openApp } from '../../../tests/open-app'
import type { EPOD } from '@/records/epod'
import { signDocuments } from './sign-documents'

/** The warehouse and the driver have signed it; the customer's place wants a drawn name where a driver asks for it. */
const paper = (ID: number, more?: Partial<EPOD>): EPOD => ({
  ID,
  AllowSign: true,
  AttachSignatureToEpodTypeID: 1,
  FilePath: '/dev/files/sample/paper.pdf',
  LinkPreviewFile: 'layout',
  Details: [
    { ID: ID * 10, StatusID: 99 },
    {
      ID: ID * 10 + 1,
      AllowSign: true,
      EventOfSignatureID: 2,
      LocationToReceiveBy: 'Chị Hoa',
      AttachSignatureToEpodTypeID: 1,
      RelatedSigningPositions: [{ ID: ID * 10 + 2 }],
    },
  ],
  ...more,
})

test('a customer signs by himself: he is asked for nothing, and only ids go out', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'customer' })
  // Three variants: one that can be signed, one that may not be, and one without details.
  tenant.answer('DistributionEPODDI_List', () => [
    paper(1),
    paper(2, { AllowSign: false }),
    paper(3, { Details: null }),
  ])
  tenant.answer('DistributionEPODDI_SignCheck', () => ({}))
  tenant.answer('DistributionEPODDI_Action', () => ({}))
  // Kept as a promise, since it settles only after the taps below.
  const signed = signDocuments({ event: 2, masterId: 7, onlyDownloads: true })
  const tap = async (name: string) => user.click(await screen.findByRole('button', { name }))

  await user.click(await screen.findByRole('checkbox', { name: 'Chọn tất cả' }))
  // Even the document that may not be signed can be downloaded.
  expect(screen.getAllByRole('button', { name: 'Tải về' })).toHaveLength(3)
  await tap('Xác nhận')
  await tap('Đồng ý')
  // Comes straight after the two taps, although place 11 has the type for a drawn name; a question
  // in between would hold it up.
  await screen.findByText('Ký điện tử thành công!')
  expect(await signed).toBe(true)

  const request = { MasterID: 7, EventOfEsign: 2 }
  expect(tenant.calls('DistributionEPODDI_List')).toEqual([{ request }])
  expect(tenant.calls('DistributionEPODDI_SignCheck')).toEqual([{ request: { ...request, EPODIds: [1, 3] } }])
  // Document 2 is left out although all were ticked. Of document 1 only place 11 is sent, without
  // 10, which isn't open, or the related 12. Null details become an empty list.
  const EPODs = [
    { ID: 1, Details: [{ ID: 11 }] },
    { ID: 3, Details: [] },
  ]
  expect(tenant.calls('DistributionEPODDI_Action')).toEqual([{ request: { ...request, Action: 1, EPODs } }])
})
