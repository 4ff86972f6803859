import { screen } from '@testing-library/dom'
import { stopStatus as containerStatus } from '@/records/container'
import { stopStatus } from '@/records/distribution'
import { mgr } from '@/services/session/sign-in-client'
import { returnsOf as takenInContainers } from '../../../../server/data/container-goods'
import { returnsOf } from '../../../../server/data/returns'
import { tripID } from '../../../../server/data/trips'
import { openContainerStop, runningContainer } from '../../../../tests/container'
import { driversTrips, runningTrip } from '../../../../tests/delivery'
import { testLostPosts, type LostPost } from '../../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { openStop } from '../../../../tests/open-stop'

const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === mgr.getTenantID())!
const quantity = async () => (await screen.findAllByLabelText('Sản lượng'))[0]
/** No double tap is as slow. */
const aMoment = () => new Promise(resolve => setTimeout(resolve, 450))
const notCoded = { IsMobileTruckOrderReturnNotEnterConfirmationCode: true }

const takenBack = (place: number): Pick<LostPost, 'open' | 'stored'> => ({
  open: () =>
    openApp('distribution_showStatusLocation', {
      as: 'returns',
      params: { ID: tripID('TRAHANG-1') * 100 + place },
      prepare: site => void Object.assign(runningTrip(site, 'returns').record, notCoded),
    }),
  stored: tenant => returnsOf(runningTrip(siteOf(tenant), 'returns')).map(({ Quantity }) => Quantity),
})

const posts: Record<string, LostPost> = {
  'goods taken back': {
    ...takenBack(2),
    begin: ['HÀNG LẤY VỀ', 'Thêm hàng lấy về'],
    fill: async ({ type }, value) => type(await quantity(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy bỏ'],
  },
  'goods of another order': {
    ...takenBack(5),
    begin: ['THU HỒI KHÁC ĐƠN', 'Thêm hàng lấy về'],
    async fill({ tap, type }, value) {
      await type(await quantity(), value)
      await tap('Đồng ý')
      await aMoment()
    },
    async correct({ tap, type }, value) {
      await tap('Chỉnh sửa')
      await type(await quantity(), value)
      await tap('Đồng ý')
      await aMoment()
    },
    send: ['Lưu'],
    giveUp: ['Đóng'],
  },
  'goods taken back from a container': {
    open: () =>
      openContainerStop(5, {
        trip: { IsMobileContShowGroupReturn: true },
        stop: { COTOLocationStatusID: containerStatus.arrived },
      }),
    begin: ['HÀNG LẤY VỀ', /Thêm hàng lấy về/],
    fill: async ({ type }, value) => type(await quantity(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy Bỏ'],
    stored: tenant => takenInContainers(runningContainer(siteOf(tenant))).map(({ Quantity }) => Quantity),
  },
  'a list of bags': {
    open: () =>
      openStop('THU-3BC', 1, {
        trip: { TypeOfTransportModeID: 2 },
        stop: { DITOLocationStatusID: stopStatus.arrived },
      }),
    begin: ['SẢN LƯỢNG ĐA PHƯƠNG THỨC', 'TẠO BD10'],
    async fill({ choose, type, user }, value) {
      await choose(/Mã bưu cục nhận/, '850000')
      await type(screen.getByPlaceholderText('Nhập số lượng'), value)
      await user.click(screen.getByRole('radio', { name: 'BD10 hàng nhập' }))
    },
    correct: ({ type }, value) => type(screen.getByPlaceholderText('Nhập số lượng'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    stored: tenant => driversTrips(siteOf(tenant), 'bags')[0].record.ListBD10DPT?.map(bag => bag.QuantityPackage) ?? [],
  },
  'a toll fee': {
    open: () =>
      openApp('distribution_station', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare: site => driversTrips(site, 'costs').forEach(({ record }) => (record.ListStation = [])),
      }),
    begin: ['Thêm phí trạm'],
    fill: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhấn vào để nhập'), value),
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'costs').flatMap(({ record }) => record.ListStation?.map(fee => fee.Price) ?? []),
    amends: true,
  },
  'an extra cost': {
    open: () =>
      openApp('distribution_trouble', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare: site => driversTrips(site, 'costs').forEach(({ record }) => (record.ListTrouble = [])),
      }),
    begin: ['Thêm phí phát sinh'],
    async fill({ choose, type }, value) {
      await choose(/^Chọn loại phí/, 'Bốc xếp')
      await type(await screen.findByPlaceholderText('Nhập phí'), value)
    },
    correct: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhập phí'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'costs').flatMap(({ record }) => record.ListTrouble?.map(({ Cost }) => Cost) ?? []),
    amends: true,
  },
}

testLostPosts(posts)
