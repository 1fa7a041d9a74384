// The file is a zip of a few XML parts. They are written by hand: a spreadsheet library would weigh a hundred times as
// much, and these files have no styles but number formats.
import { strToU8, zipSync } from 'fflate'
import { type WorkbookSpec, withAdmittedNames } from './sheets'
import { NumberStyles } from './styles'
import { worksheetXml } from './worksheet'
import { escaped, SPREADSHEET_NAMESPACE } from './xml'

const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006'
const RELATIONSHIPS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'

/** A file in the folder `xl`. */
interface Part {
  readonly path: string
  readonly kind: string
  readonly xml: string
}

/** The first relationship gets the id "rId1". */
function relationshipsXml(targets: readonly Pick<Part, 'path' | 'kind'>[]): string {
  const lines = targets.map(
    ({ path, kind }, index) => `<Relationship Id="rId${index + 1}" Type="${RELATIONSHIPS}/${kind}" Target="${path}"/>`,
  )
  return `<Relationships xmlns="${PACKAGE}/relationships">${lines.join('')}</Relationships>`
}

function contentTypesXml(parts: readonly Part[]): string {
  const typeOf = (kind: string) => `application/vnd.openxmlformats-officedocument.spreadsheetml.${kind}+xml`
  return [
    `<Types xmlns="${PACKAGE}/content-types">`,
    '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>',
    '<Default Extension="xml" ContentType="application/xml"/>',
    ...parts.map(({ path, kind }) => `<Override PartName="/xl/${path}" ContentType="${typeOf(kind)}"/>`),
    '</Types>',
  ].join('')
}

function workbookXml(names: readonly string[]): string {
  const sheets = names.map(
    (name, index) => `<sheet name="${escaped(name)}" sheetId="${index + 1}" r:id="rId${index + 1}"/>`,
  )
  return `<workbook xmlns="${SPREADSHEET_NAMESPACE}" xmlns:r="${RELATIONSHIPS}"><sheets>${sheets.join('')}</sheets></workbook>`
}

export function xlsxBytes(spec: WorkbookSpec): Uint8Array {
  const sheets = withAdmittedNames(spec.sheets)
  const styles = new NumberStyles()
  const worksheets = sheets.map((sheet, index) => ({
    path: `worksheets/sheet${index + 1}.xml`,
    kind: 'worksheet',
    xml: worksheetXml(sheet, styles),
  }))
  const ofWorkbook = [...worksheets, { path: 'styles.xml', kind: 'styles', xml: styles.toXml() }]
  const parts = [
    { path: 'workbook.xml', kind: 'sheet.main', xml: workbookXml(sheets.map(({ name }) => name)) },
    ...ofWorkbook,
  ]
  const files = [
    ['[Content_Types].xml', contentTypesXml(parts)],
    ['_rels/.rels', relationshipsXml([{ path: 'xl/workbook.xml', kind: 'officeDocument' }])],
    ['xl/_rels/workbook.xml.rels', relationshipsXml(ofWorkbook)],
    ...parts.map(({ path, xml }) => [`xl/${path}`, xml]),
  ]
  return zipSync(Object.fromEntries(files.map(([path, xml]) => [path, strToU8(DECLARATION + xml)])))
}
