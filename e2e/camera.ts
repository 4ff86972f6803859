import { toBuffer, toDataURL } from 'qrcode'
import type { Page } from 'playwright-core'

interface PictureFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** Chooses a picture in the file dialog that `open` brings up: one of `pictures/`, or any other file. */
export async function choosePicture(page: Page, open: () => Promise<unknown>, picture: string | PictureFile) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), open()])
  await chooser.setFiles(typeof picture === 'string' ? `${import.meta.dirname}/pictures/${picture}` : picture)
}

/** A QR code as a picture to choose. */
export const codePicture = async (text: string): Promise<PictureFile> => ({
  name: 'code.png',
  mimeType: 'image/png',
  buffer: await toBuffer(text, { width: 400 }),
})

/** Lets the phone's camera see a picture from now on. */
export const showCamera = (page: Page, address: string) =>
  page.evaluate(async address => {
    const image = Object.assign(new Image(), { src: address })
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 960 })
    const scale = Math.min(1280 / image.width, 960 / image.height)
    const [width, height] = [image.width * scale, image.height * scale]
    const draw = () => {
      const context = canvas.getContext('2d')!
      context.fillStyle = 'white'
      context.fillRect(0, 0, 1280, 960)
      context.drawImage(image, (1280 - width) / 2, (960 - height) / 2, width, height)
    }
    // A camera goes on sending its picture.
    setInterval(draw, 50)
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
  }, address)

/** Lets the phone's camera see a QR code with this text from now on. */
export const showCode = async (page: Page, text: string) => showCamera(page, await toDataURL(text, { width: 720 }))
