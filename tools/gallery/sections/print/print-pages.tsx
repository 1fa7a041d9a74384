/*
 * Builds one long report as an HTML string and opens it in the print view, alone or followed by a
 * second page. The report is put together once, when the module loads, from a picture, a notice
 * and a table, so each press prints the same content.
 */
import { Button } from '@quendal/design-system/control-button'
import { PrinterGlyph } from '@quendal/icons/glyphs'
import { openPrintWindow, printBlockHtml, printPageHtml, reservePrintWindow } from '@quendal/print/page'
import { Example } from '../../example'

export const title = 'Print and transfer: pages'

/**
 * The SVG has to be encoded, because a bare "#" from its colours would end the data address and
 * start a fragment.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="320" height="120"><rect width="320" height="120" rx="12" fill="#dbeafe"/><circle cx="60" cy="60" r="30" fill="#2563eb"/></svg>')}`

/**
 * Forty rows make the table long. Index 3 gives order 4703 with 111 % 90 = 21 crates.
 */
const ROWS = Array.from(
  { length: 40 },
  (_, index) => `<tr><td>Order ${4700 + index}</td><td>${(index * 37) % 90} crates</td><td>Harbour north</td></tr>`,
)

const CONTENT = `<h1>Deliveries in June</h1>
<p>What left the harbour, <a href="https://example.com/orders">by order</a>.</p>
${printBlockHtml({ image: { src: PICTURE, alt: 'A map', caption: 'The northern quay' } })}
${printBlockHtml({ notice: 'This diagram could not be prepared for print.' })}
<h2>Orders</h2>
<table><thead><tr><th>Order</th><th>Freight</th><th>Quay</th></tr></thead><tbody>${ROWS.join('')}</tbody></table>`

const printReport = () => void openPrintWindow(printPageHtml(CONTENT, 'Deliveries in June'), 'Deliveries in June')

/** Two in a row: the second waits until the first is closed. */
function printTwice(): void {
  printReport()
  reservePrintWindow('Second page').write(printPageHtml('<p>The second one.</p>', 'Second page'))
}

export default function PrintPages() {
  return (
    <Example title="A print page" note="Print to File proposes the page's title. Escape closes the view.">
      <Button icon={<PrinterGlyph />} onClick={printReport}>
        Print the report
      </Button>
      <Button onClick={printTwice}>Print two pages</Button>
    </Example>
  )
}
