import { inOneLine } from '@quendal/rich-content/artifacts/markdown-parts'

const NAMED_SIGNS: Readonly<Record<string, string>> = { quot: '"', amp: '&', lt: '<', gt: '>', nbsp: ' ' }

/** A label as it is drawn: without quotes, and with the signs that its source writes by number or name. */
export const labelWords = (label: string): string =>
  inOneLine(label.replaceAll(/<br\s*\/?>|\\n/gi, ' '))
    .replace(/^(["'`]+)(.*)\1$/, '$2')
    .replaceAll(/[#&](?:#?(\d{1,6})|([a-z]{2,4}));/g, (sign, number?: string, name = '') =>
      number ? String.fromCodePoint(Number(number)) : (NAMED_SIGNS[name] ?? sign),
    )
