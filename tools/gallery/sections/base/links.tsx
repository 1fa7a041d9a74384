/*
 * Shows the link components beside buttons that open or copy the same outside address. The delayed
 * opening waits six seconds, so that the press is no longer fresh when the tab is asked for.
 */
import { Button } from '@quendal/design-system/control-button'
import { HostLink, MarkdownLink, OutboundLink } from '@quendal/design-system/links'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'
import { openOutbound } from '@quendal/kit/outbound'
import { Example } from '../../example'

export const title = 'Links'

const ELSEWHERE = 'https://example.org/'

/**
 * The level reported by the clipboard helper picks the toast function, so it has to be the name of
 * one.
 */
const copy = () =>
  copyTextToClipboard(ELSEWHERE, { successMessage: 'Copied', notify: (words, level) => toast[level](words) })

/** A browser lets only a fresh press open a tab. */
const openLate = () => setTimeout(() => openOutbound(ELSEWHERE), 6000)

/**
 * The script address stands in braces so that `\n` is a real line break. Browsers drop such breaks
 * and leading spaces and ignore the case of a scheme, so a plain comparison with `javascript:`
 * would not recognise it.
 */
export default function Links() {
  return (
    <>
      <Example title="In text" className="gap-x-5 [&_a[href]]:text-primary-ink [&_a[href]]:underline">
        <OutboundLink href={ELSEWHERE}>Another site</OutboundLink>
        <MarkdownLink href="#top">A place in this page</MarkdownLink>
        <HostLink href="?stage=1&section=tokens">One of our pages</HostLink>
        <MarkdownLink href={' Java\nScript:alert(1)'}>A script address, which leads nowhere</MarkdownLink>
      </Example>
      <Example title="By a press">
        <Button onClick={() => openOutbound(ELSEWHERE)}>Open in a new tab</Button>
        <Button onClick={openLate}>Open in six seconds, and be blocked</Button>
        <Button onClick={copy}>Copy the address</Button>
      </Example>
    </>
  )
}
