/*
 * Turns a page tree, edited as JSON, into drawn nodes and a list of faults. Each render parses the
 * text, interprets the tree against the sample site and draws the flat nodes, so the page and its
 * faults belong to the same text. The site data goes in twice: to the interpreter, and through
 * context to the components that are drawn.
 */
import { drawFlatNodes } from '@quendal/code-runtime/site/flat-nodes'
import { SiteDataContext } from '@quendal/code-runtime/site/site-data'
import { interpretStoredPage, type PageTree } from '@quendal/code-runtime/stored-page'
import { Textarea } from '@quendal/design-system/control-textarea'
import { messageOf } from '@quendal/kit/message-of'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Stored pages'

const SITE = {
  company: { name: 'Northwind Traders', opened: '1996-03-05' },
  viewer: { signedIn: true, email: 'ada@northwind.example', firstName: 'Ada' },
  sections: ['Orders', 'Suppliers', 'Holidays'].map((label, index) => ({ label, path: `#${index}` })),
}

/**
 * Reads the name of the company hook, which SITE answers with "Northwind Traders".
 */
const NAME = { k: 'mem', o: { k: 'hook', n: 'company' }, p: 'name' }

const PAGE = {
  main: {
    ps: [],
    lets: [],
    root: {
      t: 'frag',
      kids: [
        { t: 'el', tag: 'h4', props: [['className', { k: 'lit', v: 'text-title-2' }]], kids: [{ t: 'x', e: NAME }] },
        {
          t: 'el',
          tag: 'p',
          props: [],
          kids: [
            { t: 'text', v: 'Since ' },
            { t: 'x', e: { k: 'fmt', f: 'date', a: [{ k: 'mem', o: { k: 'hook', n: 'company' }, p: 'opened' }] } },
          ],
        },
        { t: 'prim', name: 'PhoneMenu', props: [['items', { k: 'hook', n: 'sections' }]], kids: [] },
        { t: 'prim', name: 'AccountMenu', props: [], kids: [] },
        { t: 'el', tag: 'script', props: [], kids: [], at: [12, 3] },
      ],
    },
  },
  components: {},
}

/** The page as it is drawn, and what is wrong with it. */
function drawPage(text: string) {
  // The interpreter adds to this list through onError and can still return nodes, so a page may be
  // drawn and have faults too.
  const faults: string[] = []
  try {
    const tree: PageTree = JSON.parse(text)
    const nodes = interpretStoredPage(tree, SITE, { onError: (fault) => faults.push(fault) })
    return { drawn: drawFlatNodes(nodes, {}), faults }
  } catch (failure) {
    // Half-typed JSON ends here: nothing is drawn, and the one message replaces any faults
    // gathered before the throw.
    return { drawn: null, faults: [messageOf(failure)] }
  }
}

export default function StoredPages() {
  // The function form builds the JSON for the first render only, and the indent of 2 spreads it
  // over lines that can be edited.
  const [text, setText] = useState(() => JSON.stringify(PAGE, null, 2))
  const { drawn, faults } = drawPage(text)
  return (
    <Example
      title="A page tree"
      note="Change it, and see the page or what is wrong with it."
      className="flex-col items-stretch"
    >
      <Textarea aria-label="Page tree" rows={12} value={text} onChange={({ target }) => setText(target.value)} />
      <SiteDataContext value={SITE}>
        <div className="flex flex-col items-start gap-2 rounded-group border border-border p-4">{drawn}</div>
      </SiteDataContext>
      <ul aria-label="Faults" className="text-footnote text-muted-foreground">
        {faults.map((fault) => (
          <li key={fault}>{fault}</li>
        ))}
      </ul>
    </Example>
  )
}
