import { fieldOf } from '@quendal/kit/unknown-value'
import { useImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { type CSSProperties, useState } from 'react'
import { firstText } from '../artifacts/data'
import type { PageArtifactProps } from './artifact-props'
import { HeldPage, SiteNotice } from './held-page'
import { EMBED_ALLOW, PUBLISHED_PAGE_SANDBOX, usePageSandbox, webPageAddress } from './page-sandbox'

/** The address of a page on the web, as it was written; null for a value that is HTML. */
export function safeWebViewUrl(value: string): string | null {
  const address = value.trim()
  if (address === '' || /[<>]/.test(address) || !/^(?:https?:\/\/|\.{0,2}\/|[?#])/i.test(address)) return null
  return webPageAddress(address) === undefined ? null : address
}

interface WebViewProps {
  value: string
  label: string
  style: CSSProperties
}

/** A web page, or a piece of HTML, in a frame. */
export default function IframeArtifact({ mode, raw, data, metadata, isPublic = false }: PageArtifactProps) {
  const value = firstText(data, fieldOf(data, 'url'), raw)
  const label = firstText(metadata?.title) || 'Web View'
  const style = { display: 'block', width: '100%', height: mode === 'canvas' ? '100%' : 400, minHeight: 300, border: 0 }
  const address = safeWebViewUrl(value)
  if (address !== null) return <WebPage value={address} label={label} style={style} />
  if (!isPublic) return <InlineHtml value={value} label={label} style={style} />
  // biome-ignore lint/a11y/useIframeTitle: its label names it, and a title would pop up as a tip too.
  return <iframe aria-label={label} srcDoc={value} sandbox="" style={style} />
}

function WebPage({ value, label, style }: WebViewProps) {
  const address = webPageAddress(value)
  const sandbox = usePageSandbox(address, PUBLISHED_PAGE_SANDBOX)
  const isOwn = useImagePolicy() === 'self'
  const [wanted, setWanted] = useState<string>()
  // One on the platform's own site waits too: anybody can publish it there, and it can tell others by which address it came.
  if (address !== undefined && !isOwn && wanted !== address) {
    return (
      <SiteNotice sites={[address]} action="Show page" onAllow={() => setWanted(address)}>
        A page of
      </SiteNotice>
    )
  }
  return (
    // biome-ignore lint/a11y/useIframeTitle: as above.
    <iframe
      key={sandbox}
      aria-label={label}
      src={address}
      sandbox={sandbox}
      allow={EMBED_ALLOW}
      allowFullScreen
      style={style}
    />
  )
}

const InlineHtml = ({ value, label, style }: WebViewProps) => (
  <HeldPage
    html={value}
    title={label}
    foreignFrameNote="Plays on the web"
    frameSafety={false}
    className=""
    style={style}
  />
)
