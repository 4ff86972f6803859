import { reactive, shallowReactive } from 'vue'
import { platform } from '@/device/platform'
import { connectPrinter, findPrinters, printInBrowser, type Printer, type PrinterLine } from '@/device/printer'
import { chooseRow } from '@/flows/ask'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { drawLabel, dotsOf, type Label } from './label'
import LabelsPopup from './labels.popup.vue'

/** The labels of a stop, drawn ten at a time as the driver comes to them. */
export interface LabelList {
  rows: Label[]
  loading: boolean
  ended: boolean
  failed: boolean
  loadMore(): Promise<void>
  print(label: Label): Promise<void>
  /** Ends the connection, so that others can use the printer. */
  close(): unknown
}

const inTheMiddle = 1

/**
 * Prints a label for each goods line: on a printer that the driver chooses, or in a browser through its print dialog.
 */
export async function actionPrintBarcode({ lines }: { lines: DITOGroupProduct[] }) {
  if (!platform.native()) return showLabels(lines, ({ src }) => printInBrowser(src))
  const printer = await choosePrinter()
  if (!printer) return
  showLabels(lines, async label => printer.print(await dotsOf(label), inTheMiddle), {
    done: 'In thành công',
    close: printer.close,
  })
}

/** Shows an error of the printer or the phone. `title` says what has failed. */
const tellOf = (title: string) => (error: unknown) =>
  dialogService.alert({ title, message: error instanceof Error ? error.message : String(error) })

async function choosePrinter(): Promise<PrinterLine | undefined> {
  const rows = reactive<Printer[]>([])
  /** Waits a moment for the first printer, so that the list can open with one chosen. */
  async function search() {
    let seen = () => {}
    const first = new Promise<void>(resolve => (seen = resolve))
    const stop = await findPrinters(printer => {
      rows.push(printer)
      seen()
    })
    await Promise.race([first, new Promise(resolve => setTimeout(resolve, 3000))])
    return stop
  }
  const stop = await attempt(search(), tellOf('Lỗi'))
  if (!stop) return undefined

  let line: PrinterLine | undefined
  async function connect(printer: Printer) {
    await stop!()
    const connected = connectPrinter(printer)
    line = await attempt(connected, tellOf('Lỗi kết nối'))
    // The connection may still come after the driver has stopped waiting: it is closed then.
    if (!line)
      void connected.then(
        ({ close }) => close(),
        () => {},
      )
    return line
  }
  const printer = await chooseRow({
    title: 'Chọn máy in',
    heading: 'Danh sách thiết bị kết nối',
    search: 'Nhập gợi ý tên thiết bị',
    rows,
    key: ({ deviceId }) => deviceId,
    lines: ({ name }) => [name],
    selected: rows[0],
    close: 'Hủy bỏ',
    agree: 'Chọn',
    save: connect,
  })
  if (!printer) await stop()
  return line
}

function showLabels(
  lines: DITOGroupProduct[],
  print: (label: Label) => Promise<void>,
  { done, close }: { done?: string; close?: () => unknown } = {},
) {
  const list: LabelList = shallowReactive({
    rows: [],
    loading: false,
    ended: !lines.length,
    failed: false,
    async loadMore() {
      if (list.loading) return
      Object.assign(list, { loading: true, failed: false })
      try {
        list.rows = [
          ...list.rows,
          ...(await Promise.all(lines.slice(list.rows.length, list.rows.length + 10).map(drawLabel))),
        ]
      } catch (error) {
        console.error('Labels were not drawn:', error)
        list.failed = true
      }
      Object.assign(list, { loading: false, ended: list.rows.length === lines.length })
    },
    async print(label) {
      const isPrinted = await attempt(
        print(label).then(() => true),
        tellOf('In thất bại'),
        { quiet: true },
      )
      if (isPrinted && done) void dialogService.alert({ message: done })
    },
    close: () => close?.(),
  })
  dialogService.popup({ title: 'In barcode', body: LabelsPopup, popupdata: list, buttons: [{ text: 'Đóng' }] })
}
