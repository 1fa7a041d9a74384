import { escaped, SPREADSHEET_NAMESPACE } from './xml'

/** The ids below this one are the built-in formats. */
const FIRST_OWN_FORMAT_ID = 164

/** The number formats of one workbook. A cell names its format by the index of a style; 0 is the plain one. */
export class NumberStyles {
  readonly #indexes = new Map<string, number>()

  indexOf(format: string): number {
    const index = this.#indexes.get(format) ?? this.#indexes.size + 1
    this.#indexes.set(format, index)
    return index
  }

  toXml(): string {
    const formats = [...this.#indexes.keys()].map((code, index) => ({ id: FIRST_OWN_FORMAT_ID + index, code }))
    const declared = formats.map(({ id, code }) => `<numFmt numFmtId="${id}" formatCode="${escaped(code)}"/>`)
    const style = (id: number) =>
      `<xf numFmtId="${id}" fontId="0" fillId="0" borderId="0" xfId="0" applyNumberFormat="1"/>`
    return [
      `<styleSheet xmlns="${SPREADSHEET_NAMESPACE}">`,
      declared.length > 0 ? `<numFmts count="${declared.length}">${declared.join('')}</numFmts>` : '',
      '<fonts count="1"><font><sz val="11"/><name val="Calibri"/></font></fonts>',
      '<fills count="2"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill></fills>',
      '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>',
      '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>',
      `<cellXfs count="${formats.length + 1}">${[0, ...formats.map(({ id }) => id)].map(style).join('')}</cellXfs>`,
      '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles>',
      '</styleSheet>',
    ].join('')
  }
}
