/** The document's font knows plain letters alone. */
const plain = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/đ/g, 'd')
    .replace(/Đ/g, 'D')
    .replace(/[^\w .,:/-]/g, '_')

/** Turns a PNG file into a picture of the document. Both formats pack the data in the same way, so it is copied as it is. */
function picture(png: Uint8Array) {
  const view = new DataView(png.buffer, png.byteOffset)
  const [width, height, kind] = [view.getUint32(16), view.getUint32(20), png[25]]
  let data = ''
  for (let at = 8; at < png.length; at += view.getUint32(at) + 12) {
    if (String.fromCharCode(...png.slice(at + 4, at + 8)) === 'IDAT')
      png.subarray(at + 8, at + 8 + view.getUint32(at)).forEach(byte => (data += String.fromCharCode(byte)))
  }
  // Kind 6 has a fourth channel, the transparency. The document leaves it out.
  const [colours, space] = kind === 6 ? [4, '[/DeviceN [/R /G /B /A] /DeviceRGB 5 0 R]'] : [3, '/DeviceRGB']
  const predictor = `/DecodeParms << /Predictor 15 /Colors ${colours} /Columns ${width} >>`
  return stream(
    data,
    `/Type /XObject /Subtype /Image /Width ${width} /Height ${height} /BitsPerComponent 8 /ColorSpace ${space} /Filter /FlateDecode ${predictor}`,
  )
}

const stream = (data: string, entries = '') => `<< /Length ${data.length} ${entries} >>\nstream\n${data}\nendstream`

/** One page: a heading, and below it lines of text and pictures of PNG files. */
export function pdf([heading, ...rows]: (string | Uint8Array)[]): Uint8Array<ArrayBuffer> {
  const pictures: string[] = []
  let top = 760
  let drawn = `BT /F1 24 Tf 60 ${top} Td (${plain(String(heading))}) Tj ET\n`
  for (const row of rows) {
    top -= typeof row === 'string' ? 24 : 100
    if (typeof row === 'string') drawn += `BT /F1 14 Tf 60 ${top} Td (${plain(row)}) Tj ET\n`
    else drawn += `q 120 0 0 90 60 ${top} cm /P${pictures.push(picture(row))} Do Q\n`
  }
  const named = pictures.map((_, i) => `/P${i + 1} ${i + 7} 0 R`).join(' ')
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 6 0 R >> /XObject << ${named} >> >> >>`,
    stream(drawn),
    stream('{ pop }', '/FunctionType 4 /Domain [0 1 0 1 0 1 0 1] /Range [0 1 0 1 0 1]'),
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ...pictures,
  ]
  let file = '%PDF-1.4\n'
  const places = objects.map((object, i) => {
    const place = file.length
    file += `${i + 1} 0 obj\n${object}\nendobj\n`
    return place
  })
  const table = places.map(place => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${table}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
  return Uint8Array.from(file, letter => letter.charCodeAt(0))
}
