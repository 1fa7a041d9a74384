import { newTabsOpenOutside } from '@quendal/kit/outbound'
import { runOwnScriptsOnly } from '@quendal/kit/own-scripts'
import { ContentImage } from '@quendal/rich-content/media/content-image'
import { createRoot } from 'react-dom/client'
import { HeldPage } from '../../../held-page'
import { HtmlDocumentFrame } from '../../html-frame/html-document-frame'
import { carryHoles } from '../hole-page'

export interface FramingPage {
  /** Shows these documents, each in a frame. */
  show(documents: readonly string[], sandbox?: string): void
  /** Shows documents as those of a text that somebody else wrote. */
  hold(documents: readonly string[]): void
  /** Shows a picture of such a text. */
  picture(address: string): void
  /** What framed pages have told by `parent.postMessage({ told })`. */
  readonly told: unknown[]
  /** What came through the page's own channel. */
  readonly overheard: unknown[]
}

runOwnScriptsOnly()
newTabsOpenOutside()
const root = createRoot(document.getElementById('root') as HTMLElement)
const told: unknown[] = []
const overheard: unknown[] = []
addEventListener('message', ({ data }) => {
  if (data?.told !== undefined) told.push(data.told)
})

// What a page of the application has, and no framed page may reach.
localStorage.setItem('secret', 'kept')
const channel = new BroadcastChannel('own')
channel.onmessage = ({ data }) => overheard.push(data)
setInterval(() => channel.postMessage('secret'), 20)
const page: FramingPage = {
  show: (documents, sandbox) =>
    root.render(
      documents.map((html) => (
        <HtmlDocumentFrame key={html} html={html} mode="inline" sandbox={sandbox} onFrame={carryHoles} />
      )),
    ),
  hold: (documents) => root.render(documents.map((html) => <HeldPage key={html} html={html} mode="inline" />)),
  picture: (address) => root.render(<ContentImage src={address} />),
  told,
  overheard,
}
Object.assign(window, { companyApp: { session: () => 'token' }, framing: page })
