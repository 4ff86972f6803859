/*
 * Signs as a user would in a mounted PopupHost: confirming is refused on the untouched field and
 * again once a drawing has been wiped, and only a drawn field settles the promise with a PNG.
 */
import { fireEvent, screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import PopupHost from '@/shell/PopupHost.vue'
import { toast } from '@/services/dialogs/toast'
import { askSignature } from './ask-signature'

test('nobody confirms an empty field; what is drawn becomes a picture of its own size', async () => {
  HTMLCanvasElement.prototype.setPointerCapture = () => {}
  HTMLCanvasElement.prototype.hasPointerCapture = () => true
  // The fake blob holds the canvas's width and height as text, so reading it at the end shows the
  // size of the exported picture.
  HTMLCanvasElement.prototype.toBlob = function (tell, type) {
    tell(new Blob([`${this.width} × ${this.height}`], { type }))
  }
  createApp(PopupHost).mount(document.body.appendChild(document.createElement('div')))
  const user = userEvent.setup()
  const tap = async (name: string) => user.click(await screen.findByRole('button', { name }))
  async function refuses() {
    // Emptied first, so that the second refusal can't pass on the toast left by the first.
    toast.value = null
    await tap('Xác nhận')
    expect(toast.value).toMatchObject({ template: 'Vui lòng ký trước khi xác nhận' })
  }

  const signature = askSignature('Khách hàng')
  await screen.findByText('Khách hàng ký điện tử')
  await refuses()
  const draw = () => fireEvent.pointerDown(screen.getByRole('img', { name: 'Khung ký' }))
  draw()
  await tap('Xóa')
  await refuses()
  draw()
  await tap('Xác nhận')
  const picture = (await signature)!
  expect([picture.type, await picture.text()]).toEqual(['image/png', '200 × 150'])
})
