// Code that prints writes a page of its own into an empty frame: `page.write('<h1>' + order.customer + '</h1>')`. What somebody
// has written into that order would run there beside the person's sign-in.
import { isScriptAddress, PLAIN_ADDRESS } from '@quendal/kit/outbound'
import type { PlainPrint } from '@quendal/kit/own-scripts'
import { JOINERS } from '@quendal/kit/unseen-text'
import { safeHtmlIn } from './safe-html'

/** By these words alone a page prints itself and closes, as in `onload="window.print()"`, which the code has it do. */
const PRINTS = String.raw`(?:\b(?:addEventListener|close|focus|function|load|on(?:afterprint|load)|print|self|setTimeout|window|\d+)\b|[\s(){}.,;=>'])*`
const OWN_DEEDS = String.raw`\s*(?:"${PRINTS}"|'${PRINTS}')`
const RUNS = new RegExp(String.raw`<script\b(?!>${PRINTS}<\/script>)`, 'gi')
/** The `=` of an attribute that holds a script, or may hold one as an address. */
const SCRIPT_ATTRIBUTE = new RegExp(
  [
    String.raw`(?<=[\s"'/](?:on[a-z]{3,}|srcdoc)\s*)=(?!${OWN_DEEDS})`,
    // A drawing can change the address of a link in it.
    String.raw`(?<=[\s"'/]attributeName\s*)=(?!\s*["']?(?!href|xlink)[a-z-]+["'\s/>])`,
    String.raw`(?<=[\s"'/:](?:action|data|formaction|href|src)\s*)=(?!\s*["']?(?:${PLAIN_ADDRESS}|blob:|data:image|#))`,
  ].join('|'),
  'gi',
)

const PRINTS_ITSELF = new RegExp(
  [
    String.raw`(?<=<script>)(?=[^<]*\bprint\b)${PRINTS}(?=<\/script>)`,
    String.raw`(?<=\bon(?:click|load)=["'])(?=[^"']*\bprint\b)${PRINTS}(?=["'])`,
  ].join('|'),
  'gi',
)

/** There are endless ways to have a page print itself, of which the engine runs the plain ones. */
function plainPrint(deeds: string, at: number, html: string): PlainPrint {
  if (html[at - 1] !== '>') return 'window.print()'
  return deeds.includes('load') ? 'onload = () => print()' : 'setTimeout(() => print(), 500)'
}

/**
 * Texts of which no script runs. In words such as "Next action = call Ben", nobody sees the joiners. A page may come in pieces, such
 * as the single rows of a table, so nothing else is changed.
 */
export const withoutScripts = (html: unknown): string =>
  String(html ?? '')
    .replace(RUNS, '$& type="text/plain"')
    .replace(SCRIPT_ATTRIBUTE, `${JOINERS}=`)
    .replace(PRINTS_ITSELF, plainPrint)

export const safeDocument = (page: Document) => ({
  write: (...html: unknown[]) => page.write(...html.map(withoutScripts)),
  writeln: (...html: unknown[]) => page.writeln(...html.map(withoutScripts)),
})

export const safeRange = (range: Range) => ({
  createContextualFragment: (html: unknown) => range.createContextualFragment(safeHtmlIn('div', String(html ?? ''))),
})

/** Nothing runs in a page that is only read, so its texts and its data stay what they are. */
function keepFromRunning(part: ParentNode): void {
  for (const element of part.querySelectorAll('*')) {
    if (element instanceof HTMLTemplateElement) keepFromRunning(element.content)
    const type = element.getAttribute('type') ?? ''
    if (element.localName === 'script' && !type.endsWith('json')) element.setAttribute('type', 'text/plain')
    for (const { name, value } of [...element.attributes]) {
      const isScript = /(?:action|data|href|src)$/.test(name) && isScriptAddress(value)
      const changesLink = name === 'attributeName' && value.includes('href')
      if (isScript || changesLink || /^on|^srcdoc$/.test(name)) element.removeAttribute(name)
    }
  }
}

export const safeParser = (parser: DOMParser) => ({
  parseFromString(text: unknown, type: DOMParserSupportedType) {
    const page = parser.parseFromString(String(text), type)
    // Plain XML is data, and may call a field "online".
    if (!type.endsWith('/xml')) keepFromRunning(page)
    return page
  },
})
