/*
 * Draws HTML from a textarea inside a frame, once as a page of an answer and once as a page that
 * leaves places for blocks of the surrounding page. Each example keeps its own text, and a render
 * function turns the current text into the frame, so an edit shows up at once. The second example
 * first passes the text through a helper that prepares the holes, and hands the frame a callback
 * that serves them.
 */
import { Textarea } from '@quendal/design-system/control-textarea'
import { HtmlPageFence } from '@quendal/rich-content/html/html-page-fence'
import { HtmlDocumentFrame } from '@quendal/rich-content/html/sandbox/html-frame/html-document-frame'
import { carryHoles, withHoles } from '@quendal/rich-content/html/sandbox/testing/hole-page'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Framed pages'

/**
 * Collects things that behave specially in a frame: a link within the page, a link out of it, a
 * form and a nested frame. The inner link depends on the id of the Sunday row.
 */
const MENU = `<!DOCTYPE html>
<html>
  <head><title>Menu</title></head>
  <body>
    <h1>Menu of the week</h1>
    <p>Jump to <a href="#sunday">Sunday</a>, or see <a href="https://northwind.example/menu">the whole menu</a>.</p>
    <table>
      <tr><th>Day</th><th>Lunch</th></tr>
      <tr><td>Monday</td><td>Caldo verde</td></tr>
      <tr id="sunday"><td>Sunday</td><td>Roast lamb with rosemary and new potatoes</td></tr>
    </table>
    <form><label>Guests <input type="number" value="2"></label>
      <select aria-label="Hour"><option>Noon</option><option>Evening</option></select> <button>Reserve</button></form>
    <iframe src="https://player.vimeo.com/video/1" title="How we cook" height="120"></iframe>
  </body>
</html>`

/**
 * The JSON sits in single-quoted attributes so that its double quotes need no escaping; an
 * apostrophe inside it would end the attribute early. Unlike the menu, this is a fragment without
 * html or body tags.
 */
const REPORT = `<h2>What to cook</h2>
<p>The block below is drawn by the page around this frame.</p>
<div id="first" data-hole='{"type":"kind","kind":"cooking_recipe","value":{"title":"Caldo verde","ingredients":["kale","potatoes"]}}'></div>
<p>This one asks for something that can't be shown here.</p>
<div id="second" data-hole='{"type":"applet","id":"orchard"}'></div>`

function Editable({
  label,
  first,
  children,
}: {
  label: string
  first: string
  children(html: string): React.ReactNode
}) {
  // The first text counts at mount only; later the textarea owns it.
  const [html, setHtml] = useState(first)
  // The children are called as a plain function and not mounted as a component. The element they
  // return keeps its type from one edit to the next, so React updates the same frame component
  // instead of building a new one.
  return (
    <>
      <Textarea aria-label={label} rows={8} value={html} onChange={({ target }) => setHtml(target.value)} />
      <div className="min-w-0">{children(html)}</div>
    </>
  )
}

/**
 * Holds no state itself, so typing into one example does not render the other again.
 */
export default function FramedPages() {
  return (
    <>
      <Example
        title="An HTML page of an answer"
        note="Paste any page. It reaches nothing of this one, and is as tall as its content."
        className="grid items-start gap-4 md:grid-cols-2"
      >
        <Editable label="HTML page" first={MENU}>
          {(html) => <HtmlPageFence html={html} />}
        </Editable>
      </Example>
      <Example
        title="A page with holes"
        note="An element with “data-hole” asks this page for a block, and Tab goes through it."
        className="grid items-start gap-4 md:grid-cols-2"
      >
        <Editable label="Page with holes" first={REPORT}>
          {(html) => (
            <HtmlDocumentFrame html={withHoles(html)} mode="inline" title="What to cook" onFrame={carryHoles} />
          )}
        </Editable>
      </Example>
    </>
  )
}
