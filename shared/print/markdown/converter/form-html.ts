import { escapeHtml } from '@quendal/kit/escape-html'
import { printBlockHtml } from '../../page/print-block'
import type { PrintForm, PrintPicture } from '../print-form'
import { element, openingTag } from './elements'
import type { MathList } from './math-list'
import { replaceTypesetMath } from './typeset-math'

function base64Of(text: string): string {
  let binary = ''
  for (const byte of new TextEncoder().encode(text)) binary += String.fromCharCode(byte)
  return btoa(binary)
}

/** The drawing as a picture, since the page that is printed holds no SVG of others. */
const renderFencePicture = ({ svg, alt = 'Diagram', caption = '' }: PrintPicture): string =>
  element(
    'figure',
    'orvek-fence-picture',
    openingTag('img', '', { src: `data:image/svg+xml;base64,${base64Of(svg)}`, alt }) +
      (caption && element('figcaption', '', escapeHtml(caption))),
  )

/** What stands in the block's place. */
export function printFormHtml(form: PrintForm, math: MathList): string {
  if ('svg' in form) return renderFencePicture(form)
  const html = printBlockHtml(form)
  // The cleaner would leave nothing of typeset formulas but scattered letters. So they are read back, and set once more.
  return html.includes('class="katex') ? replaceTypesetMath(html, (formula) => math.add(formula)) : html
}
