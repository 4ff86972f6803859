/*
 * Works the app's screens against a sample server whose lists lack fields, change their order or
 * number their rows differently, and checks that each action still reaches the server as often as
 * it should. A case opens a screen, bends what a list answers with `tenant.alter`, and then taps
 * through the action as the driver would. Where `tenant.answer` makes a write fail, the same
 * button is tapped again, and the app has to find out from the bent lists whether the first try
 * was stored. The posts, or the screen reached, give the verdict.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { ActionRequest } from '@/records/action-request'
import {
  freeContainer,
  stopStatus,
  tripStatus,
  type ContainerMasterRow,
  type COTOGroupProduct,
  type COTOMaster,
} from '@/records/container'
import type { ReturnLine } from '@/records/return-line'
import { goState, top } from '@/services/navigation'
import { tripID } from '../../../../server/data/trips'
import { containerPosts, containerTrips, openAccepted, openContainerStop } from '../../../../tests/container'
import { postedActions, runningTrip } from '../../../../tests/delivery'
import { handOf, type Hand, type Opened } from '../../../../tests/lost-posts'
import { openApp } from '../../../../tests/open-app'

const arrived = { COTOLocationStatusID: stopStatus.arrived }
/**
 * Reduces posts to their kinds, so the cases compare which actions went out, in what order and how
 * often, but not their contents.
 */
const kindsOf = (posts: { ActionType: string }[]) => posts.map(({ ActionType }) => ActionType)

/** Two equal lines are taken back. The answer to the second is lost, and the request of a third is cut. */
async function takeBack({ tenant, user }: Opened, listed: (line: ReturnLine) => object) {
  // Serves delivery and container trips alike, so both lists are bent and the posts of both are
  // counted below.
  tenant.alter<ReturnLine[]>('Distribution_GroupReturn_List', rows => rows.map(listed))
  tenant.alter<ReturnLine[]>('Container_GroupReturn_List', rows => rows.map(listed))
  const { tap, type } = handOf({ user })
  const posts = () =>
    kindsOf([...postedActions(tenant), ...containerPosts(tenant)]).filter(kind => kind === 'addgroupreturn')
  await tap('HÀNG LẤY VỀ')
  // The first line goes through without a fault. Its equal is then already listed when the second
  // is sent, so finding a line with quantity 5 is no proof that the second was stored.
  for (const fault of [undefined, 'lost', 'cut'] as const) {
    await tap(/Thêm hàng lấy về$/)
    await type((await screen.findAllByLabelText('Sản lượng'))[0], '5')
    if (fault) tenant.answer('writes', { fault, times: 1 })
    await tap('Đồng ý')
    // OK closes the failure message, and the second tap submits the form that is still open.
    if (fault) await tap('OK', 'Đồng ý')
    // The form closes once the save has succeeded. Without this wait the next round could start
    // while the old form is still there.
    await waitFor(() => expect(screen.queryByRole('dialog', { name: 'Nhập hàng lấy về' })).toBeNull())
  }
  expect(await screen.findAllByRole('cell', { name: '5' })).toHaveLength(3)
  // One post for the first line, one for the second, whose lost answer must not lead to another,
  // and two for the third, which was cut: 1 + 1 + 2 = 4.
  expect(posts()).toHaveLength(4)
}

/**
 * `findByRole` fails if there is more than one text field, so this suits a stop with a single line
 * to return.
 */
async function returnWithinOrder({ tap, type, choose }: Hand) {
  await tap('TRẢ VỀ CÙNG ĐƠN')
  await type(await screen.findByRole('textbox'), '4')
  await choose(/Chọn lý do trả về/, 'Giao sai hàng')
}

/** Other companies' servers number fewer rows than ours, and order them as they like. */
test.each<[string, () => Promise<void>]>([
  [
    'goods taken back have no ID',
    async () =>
      takeBack(
        await openApp('distribution_showStatusLocation', {
          as: 'returns',
          params: { ID: tripID('TRAHANG-1') * 100 + 2 },
          // With this setting `formOf` does not ask for the confirmation code, so the form can be
          // submitted with a quantity alone.
          prepare: site =>
            void Object.assign(runningTrip(site, 'returns').record, {
              IsMobileTruckOrderReturnNotEnterConfirmationCode: true,
            }),
        }),
        ({ ID: _, ...line }) => line,
      ),
  ],
  [
    'goods taken back from a container have nothing but a place and a quantity',
    async () =>
      takeBack(
        await openContainerStop(5, { trip: { IsMobileContShowGroupReturn: true }, stop: arrived }),
        ({ LocationToName, Quantity }) => ({ LocationToName, Quantity }),
      ),
  ],
  [
    'a request about goods of a container does not name their orders by ID',
    async () => {
      const line = { ID: 1, OPSContainerID: 1, OrderID: 11, OrderCode: 'SO11', LocationToID: 603, QuantityBBGN: 10 }
      const { tenant, user } = await openContainerStop(5, {
        trip: { ListContainer: [{ ID: 1 }], ListGroupProduct: [line as COTOGroupProduct] },
        stop: { ...arrived, ActionConfigs: ['ReturnSameOrder', 'ReturnSameOrder_RequireRequest'] },
      })
      // Takes the order IDs out of the listed requests, so a stored one has to be recognised by
      // its other fields.
      tenant.alter<ActionRequest[]>('Container_ActionRequest_List', rows =>
        rows.map(({ ListOrderID: _, ...row }) => row),
      )
      const hand = handOf({ user })
      await returnWithinOrder(hand)
      tenant.answer('writes', { fault: 'lost', times: 1 })
      // The first send is stored but its answer is lost. The second has to find the request in the
      // list and report success without posting, which the single entry below confirms.
      await hand.tap('Gửi đề nghị', 'OK', 'Gửi đề nghị')
      await screen.findByText('Thao tác thành công !!!')
      expect(kindsOf(containerPosts(tenant))).toEqual(['actionRequest'])
    },
  ],
  [
    'a request about goods of a container goes out again after it was cut, though they come in another order each time',
    async () => {
      const line = { OPSContainerID: 1, OrderID: 11, OrderCode: 'SO11', LocationToID: 603, QuantityBBGN: 10 }
      // Two lines of the same order that differ only in their ID, so the form has two quantity
      // fields.
      const { tenant, user } = await openContainerStop(5, {
        trip: { ListContainer: [{ ID: 1 }], ListGroupProduct: [1, 2].map(ID => ({ ...line, ID }) as COTOGroupProduct) },
        stop: { ...arrived, ActionConfigs: ['ReturnSameOrder', 'ReturnSameOrder_RequireRequest'] },
      })
      let times = 0
      tenant.alter<COTOMaster>('Container_Item', trip => {
        // Reverses every second answer: the first read gives the lines as they are, the second
        // reversed, the third as they are again.
        if (times++ % 2) trip.ListGroupProduct.reverse()
        return trip
      })
      const { tap, type, choose } = handOf({ user })
      await tap('TRẢ VỀ CÙNG ĐƠN')
      for (const field of await screen.findAllByRole('textbox')) await type(field, '4')
      await choose(/Chọn lý do trả về/, 'Giao sai hàng')
      // The request never arrives, so the second tap has to send it again although the lines may
      // have changed places in between.
      tenant.answer('writes', { fault: 'cut', times: 1 })
      await tap('Gửi đề nghị', 'OK', 'Gửi đề nghị')
      await screen.findByText('Thao tác thành công !!!')
    },
  ],
  [
    'a paused container trip has the status of a running one: it starts again',
    async () => {
      // The trip is accepted but not started, and yet has the status of a running one. The status
      // alone must not keep `startcheck` from going out.
      const { tenant, user, masterID } = await openAccepted(4, { trip: { StatusOfCOTOMasterID: tripStatus.running } })
      goState('container_detail', { masterID })
      await handOf({ user }).tap('BẮT ĐẦU')
      await waitFor(() => expect(top.value?.state).toBe('container_status'))
      expect(kindsOf(containerPosts(tenant))).toEqual(['startcheck'])
    },
  ],
  [
    'a trip with that status that runs by now does not start again',
    async () => {
      const trip = { StatusOfCOTOMasterID: tripStatus.running }
      const { tenant, user, masterID } = await openAccepted(4, { trip })
      goState('container_detail', { masterID })
      // The button has to be found before the trip's state changes, so that the screen still
      // offers a start that is out of date by the time it is tapped.
      const start = await screen.findByRole('button', { name: 'BẮT ĐẦU' })
      // The trip starts on the server while the screen stays as it was. The tap must then lead to
      // the status screen without any post.
      containerTrips(tenant.tenants[0]).find(({ record }) => record.ID === masterID)!.state = 'running'
      await user.click(start)
      await waitFor(() => expect(top.value?.state).toBe('container_status'))
      expect(containerPosts(tenant)).toEqual([])
    },
  ],
  [
    'the containers of a trip come in another order each time',
    async () => {
      const { tenant, user } = await openContainerStop(3, {
        trip: { ListContainer: [9, 10, 11].map(ID => ({ ID, IsContSwapped: true })) },
      })
      let times = 0
      tenant.alter<COTOMaster>('Container_Item', trip => {
        // Alternates the order as above, so two reads in a row list the containers differently.
        // That must neither stop the arrival nor post it twice.
        if (times++ % 2) trip.ListContainer.reverse()
        return trip
      })
      await handOf({ user }).tap('VÀO', 'Đồng ý')
      await screen.findByText('Đã đến')
      expect(kindsOf(containerPosts(tenant))).toEqual(['locationcome'])
    },
  ],
  [
    'the container of a refused trip is on offer under the same ID',
    async () => {
      const { tenant, user } = await openApp('container_new', { as: 'container' })
      let refused: ContainerMasterRow | undefined
      tenant.alter<ContainerMasterRow[]>('Container_MasterList', rows => {
        // Keeps a copy of the first row from the first answer, marked as refused. As long as a row
        // with that ID is listed, the list stays as it is. Once the refusal has removed it, the
        // copy is added, so the ID alone does not show whether the refusal was stored.
        refused ??= { ...rows[0], TypeOfTripID: freeContainer.refused }
        return rows.some(({ ID }) => ID === refused!.ID) ? rows : [...rows, refused]
      })
      await user.click((await screen.findAllByRole('button', { name: 'TỪ CHỐI' }))[0])
      tenant.answer('writes', { fault: 'lost', times: 1 })
      await handOf({ user }).tap('Đồng ý', 'Lưu', 'OK', 'Lưu')
      await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
      expect(kindsOf(containerPosts(tenant))).toEqual(['reject'])
    },
  ],
  [
    'a container that was taken becomes a trip with an ID of its own',
    async () => {
      const { tenant, user } = await openApp('container_new', {
        as: 'container',
        // Completes the running trips beforehand, so that none is under way when the driver starts
        // the new one.
        prepare: site => containerTrips(site).forEach(trip => trip.state === 'running' && (trip.state = 'completed')),
      })
      tenant.alter<ContainerMasterRow[]>('Container_MasterList', rows =>
        rows.map(row => ({ ...row, ID: row.TypeOfTripID === 0 ? row.ID + 1000 : row.ID })),
      )
      const { tap } = handOf({ user })
      // The number of the kind, less one, is used as the index of the button. This relies on the
      // order in which the sample containers are shown.
      await user.click((await screen.findAllByRole('button', { name: 'NHẬN CONT' }))[freeContainer.refused - 1])
      // Waits until no status message is left before the fault is set and the taps go on.
      await vi.waitUntil(() => !screen.queryByRole('status'))
      tenant.answer('writes', { fault: 'lost', times: 1 })
      await tap('BẮT ĐẦU CHUYẾN', 'OK', 'BẮT ĐẦU CHUYẾN')
      await waitFor(() => expect(top.value?.state).toBe('container_status'))
      // One entry means that the second tap recognised the started trip despite its new ID.
      expect(kindsOf(containerPosts(tenant))).toEqual(['startTripReject'])
    },
  ],
])('%s', (_, run) => run())
