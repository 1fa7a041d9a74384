import { withImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { freshHost } from '../../../testing/fresh-host'
import IframeArtifact from '../../iframe-artifact'
import { PublishedPage } from '../../page-body'
import { SandboxedHtml } from '../../sandboxed-html'
import { HtmlDocumentFrame } from '../html-frame/html-document-frame'
import { AppletElsewhere } from './applet-elsewhere'
import { RenderBlockDepthContext } from './limits'

beforeEach(() => void freshHost())

test.for([
  ['a document', <HtmlDocumentFrame key="" html="Hi" />],
  ['HTML in an answer', <SandboxedHtml key="" html="Hi" />],
  ['a drawing', <SandboxedHtml key="" html="<svg/>" isPicture />],
  ['a published page', <PublishedPage key="" url="https://pages.example/p/1" title="Page" />],
  ['a web view of their own', withImagePolicy('self', <IframeArtifact raw="https://pages.example/p/1" />)],
  ['a public web view', <IframeArtifact key="" raw="<p>Hi</p>" isPublic />],
] as const)(
  'what another organization shows inside a framed page has no frame before a press: %s',
  async ([, drawn]) => {
    const { container } = await render(
      <RenderBlockDepthContext value={1}>
        <AppletElsewhere>{drawn}</AppletElsewhere>
      </RenderBlockDepthContext>,
    )
    const show = page.getByRole('button', { name: /^Show (page|picture)$/ })
    await expect.element(show).not.toHaveAttribute('aria-disabled')
    expect(container.querySelector('iframe')).toBeNull()
    await show.click()
    await expect.poll(() => container.querySelectorAll('iframe')).toHaveLength(1)
  },
)
