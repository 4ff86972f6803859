import { afterEach, expect, test } from 'vitest'
import { apiService } from '@/services/api/api.service'
import { closeApp, openApp } from '../tests/open-app'
import { tripID } from './data/trips/index'
import { gather } from './gather'
import type { Fault } from './line'

afterEach(closeApp)

test('a folder is one record; what two files hold, or a file under another name, is a mistake', () => {
  expect(gather({ './stop-notes.ts': { stopNotes: { a: 1 } }, './trip.ts': { trip: { b: 2 } } })).toEqual({
    a: 1,
    b: 2,
  })
  expect(() => gather({ './trip.ts': { trip: { a: 1 } }, './steps.ts': { steps: { a: 2 } } })).toThrow(
    './steps.ts holds a',
  )
  expect(() => gather({ './stop-notes.ts': { notes: {} } })).toThrow('"stopNotes"')
})

test('a sample trip has a driver of its own, who finds it by its code', async () => {
  await openApp('distribution_accept', { as: 'little' })
  const { url, call } = apiService
  expect(await call({ url: url.DOD.Distribution_Item, data: { id: tripID('IT-1') } })).toMatchObject({
    Code: 'IT-1',
    ListCOD: null,
  })
  expect(await call({ url: url.DOD.Distribution_TotalMaster })).toEqual({
    NumOfTripNew: 0,
    NumOfTripAccept: 0,
    NumOfTripRun: 1,
  })
})

test('faults on the line: what the app hears, and what the server has done', async () => {
  const { tenant } = await openApp('distribution_accept', { as: 'driver' })
  const { url, call } = apiService
  const item = () => call<{ Note1?: string }>({ url: url.DOD.Distribution_Item, data: { id: 101001 } })
  const note = (Note1: string) =>
    call({
      url: url.DOD.Distribution_Action,
      data: { action: { ActionType: 'notedriver', DITOMasterID: 101001, DITOItem: { Note1 } } },
    }).catch(error => error)

  const cases: [Fault, heard: object, kept?: true][] = [
    [{ fault: 'late', seconds: 0.01 }, {}, true],
    [{ fault: 'lost' }, { Reload: true }, true],
    [{ fault: 'cut' }, { Reload: true }],
    [{ fault: 'refused', text: 'Đã khóa.' }, { Error: 'Đã khóa.' }],
    [{ fault: 500 }, { ErrorMessage: 'Máy chủ gặp lỗi.' }],
  ]
  for (const [fault, heard, kept] of cases) {
    tenant.answer('writes', { ...fault, times: 1 })
    const words = JSON.stringify(fault)
    expect(await note(words)).toMatchObject(heard)
    expect((await item()).Note1 === words).toBe(!!kept)
    expect(await note('-')).toEqual({})
  }

  tenant.answer('writes', { fault: 'refused', every: 3 })
  const replies = []
  for (let i = 0; i < 6; i++) replies.push(!!(await note('-')).Error)
  expect(replies).toEqual([false, false, true, false, false, true])
})
