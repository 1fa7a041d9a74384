// Finds the API of framed pages in components, which have hooks instead. Authors carry it over from one to the other.

import { ownValue } from '@quendal/kit/own-value'
import { isHtmlFile } from '../applet-form'
import { PAGE_API_HINTS } from './page-api-hints'

const KIT = '"@quendal/applets/react"'
const SOURCE_FILE = /\.(?:tsx?|jsx?|mjs)$/i

/** Strings are found too, so that an address in one doesn't begin a comment. None of it reads a place twice. */
const TEXTS_AND_COMMENTS =
  /"(?:[^"\\\n]|\\.)*"?|'(?:[^'\\\n]|\\.)*'?|`(?:[^`\\]|\\[\s\S])*`?|\/\*[\s\S]*?(?:\*\/|$)|(?<!:)\/\/[^\n]*/g

const withoutComments = (source: string) =>
  source.replace(TEXTS_AND_COMMENTS, (found) => (/^\/[*/]/.test(found) ? ' ' : found))

const NOT_INSIDE = String.raw`(?<![\w.$])`
const PAGE = '(?:window|globalThis|self|top|parent)'

const GLOBAL_USES = [
  new RegExp(
    String.raw`${NOT_INSIDE}${PAGE}(?:\s+as\s+any\s*\)|\s*\))?\s*(?:\??\.\s*orvek\b|(?:\?\.\s*)?\[\s*["'${'`'}]orvek["'${'`'}]\s*\])`,
  ),
  new RegExp(String.raw`\{\s*orvek\s*(?:,[^{}]{0,500})?\}\s*=\s*\(?\s*${PAGE}\b`),
]

/** The file has an `orvek` of its own. */
const OWN_NAMES = [
  /\b(?:const|let|var|function|class)\s+orvek\b/,
  /\bimport\b[^;'"]{0,500}\borvek\b[^;'"]{0,500}\bfrom\b/,
  /[(,]\s*orvek\s*(?:[,:=][^()]{0,500})?\)\s*(?:=>|\{|:)/,
  /\borvek\s*=>/,
]

const ALIAS =
  /\b(?:const|let|var)\s+([\w$]+)\s*(?::[^=;\n]{0,200})?=\s*\(?\s*(?:window|globalThis|self)\b[^;\n]{0,300}?\borvek\b/g

const ELEMENT = /<orvek-embed\b|createElement\(\s*["'`]orvek-embed["'`]/

function callsOf(name: string, source: string): string[] {
  const call = new RegExp(String.raw`${NOT_INSIDE}${name.replaceAll('$', String.raw`\$`)}\s*\??\.\s*([\w$]+)\s*\(`, 'g')
  return Array.from(source.matchAll(call), ([, method = '']) => method)
}

function problemsOf(file: string, text: string): string[] {
  const source = withoutComments(text)
  const hasOwn = OWN_NAMES.some((pattern) => pattern.test(source))
  const aliases = Array.from(source.matchAll(ALIAS), ([, alias = '']) => alias)
  const names = [...(hasOwn ? [] : ['orvek']), ...new Set(aliases)]
  const calls = [...new Set(names.flatMap((name) => callsOf(name, source)))].toSorted()
  const problems: string[] = []

  if (calls.length > 0 || GLOBAL_USES.some((pattern) => pattern.test(source))) {
    const found = calls.length > 0 ? ` (${calls.map((call) => `${call}()`).join(', ')})` : ''
    const hints = calls.map(
      (call) => `orvek.${call} → ${ownValue(PAGE_API_HINTS, call) ?? 'no such call (neither page API has it)'}`,
    )
    const instead =
      hints.length > 0 ? `: ${hints.join('; ')}` : ' (useRows, useRow, useJob + <JobOutput>, <Kind record>)'
    problems.push(
      `${file} uses window.orvek${found}, the HTML page's API — a React Applet has no window.orvek. Import the hooks from ${KIT} instead${instead}.`,
    )
  }
  if (ELEMENT.test(source)) {
    problems.push(
      `${file} draws <orvek-embed>, the HTML page's element — in a React Applet a record is shown as its shape with <Kind record={row._id} /> from ${KIT}.`,
    )
  }
  return problems
}

/** A sentence for each file that uses what components don't have. */
export function lintComponentApplet(files: Readonly<Record<string, string>>, entry: string): string[] {
  if (isHtmlFile(entry)) return []
  return Object.entries(files).flatMap(([file, text]) => (SOURCE_FILE.test(file) ? problemsOf(file, text) : []))
}
