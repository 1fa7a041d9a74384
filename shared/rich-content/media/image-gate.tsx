/*
 * Decides whether a picture from another site is drawn or a notice with buttons stands in its
 * place. `ImageGate` waits for the host, `HostGate` lets pictures through that have no foreign
 * host or stand where images are trusted, and `PolicyGate` weighs the saved settings, the author
 * of the text and the reader's press. The children are rendered only once one of these says yes,
 * so the picture isn't asked for before. Foreign pictures that pass go through `ShownImage`, which
 * notes their address.
 */
import { Button } from '@quendal/design-system/control-button'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { ImageGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { isRecord } from '@quendal/kit/unknown-value'
import {
  imageKnobPrincipals,
  setImageKnobMapEntry,
  useImageKnob,
} from '@quendal/rich-content/blocks/app-bindings/people'
import { type ReactNode, use, useEffect, useState } from 'react'
import { type ImagePolicy, useImagePolicy, useTrustedImages } from '../host/contexts/image-policy'
import { RichContentHostSuspense } from '../host/host-suspense'
import { useHostCapability } from '../host/store'
import { InLinkContext, useKeepFromLink } from './in-link'
import { foreignImageHost } from './platform-addresses'
import { noteShownImage } from './shown-images'

const FEATURE = 'rich_content.remote_images'
const TRUSTED_HOSTS = 'trusted_hosts'
const NOT_SAVED = 'That choice could not be saved. Show image still works for this one.'

/** Whether pictures of other sites load unasked. Only in their own texts do people know which pictures there are. */
const AUTOLOADS: Readonly<Record<ImagePolicy, boolean>> = { self: true, other: false, ai: false }

/**
 * The notice is loaded when it is first needed. Until it arrives the placeholder already gives the
 * message as an alert, so the reader isn't left without it.
 */
const SaveFailure = clientLazy(
  async () => {
    const { ErrorNotice } = await import('@quendal/design-system/errors')
    return ({ message }: { message: string }) => <ErrorNotice size="inline" message={message} />
  },
  { placeholder: ({ message }) => <span role="alert">{message}</span> },
)

/**
 * Gives the foreign host, or undefined, which `HostGate` takes to mean that no gate is needed.
 */
export function useForeignImageHost(address: string): string | undefined {
  return foreignImageHost(address, useHostCapability('ownOrigins') ?? undefined)
}

interface GateProps {
  src: string
  alt?: string
  children: ReactNode
}

/** Holds back a picture that would tell another site of the reader, until the reader wants to see it. */
export function ImageGate({ src, alt, children }: GateProps) {
  // The fallback leaves the children out, so waiting for the host doesn't start the load that the
  // gate is there to hold back.
  return (
    <RichContentHostSuspense fallback={<span data-rc-image-waiting="" role="img" aria-label={alt || 'Image'} />}>
      <HostGate src={src} alt={alt}>
        {children}
      </HostGate>
    </RichContentHostSuspense>
  )
}

function HostGate({ src, alt, children }: GateProps) {
  const host = useForeignImageHost(src)
  const isTrusted = useTrustedImages()
  if (host === undefined) return children
  if (isTrusted) return <ShownImage src={src}>{children}</ShownImage>
  // Keyed by address, so a new picture starts with fresh state: a press on Show image for one
  // address doesn't carry over to the next.
  return (
    <PolicyGate key={src} src={src} alt={alt} host={host}>
      {children}
    </PolicyGate>
  )
}

/** It may then also be printed, copied and saved. */
function ShownImage({ src, children }: Pick<GateProps, 'src' | 'children'>) {
  // Runs after the commit and again when `src` changes, so an address that was merely held back
  // isn't noted from here.
  useEffect(() => noteShownImage(src), [src])
  return children
}

function PolicyGate({ src, alt, host, children }: GateProps & { host: string }) {
  const policy = useImagePolicy()
  // Always show is offered only with both ids, as the choice is saved under them. Show image needs
  // neither.
  const { organizationId, userId } = imageKnobPrincipals()
  // Each kind of author has a setting of its own: for `ai` the key is `autoload_ai`.
  const autoload = useImageKnob(organizationId, userId, { feature: FEATURE, key: `autoload_${policy}` })
  const trustedHosts = useImageKnob(organizationId, userId, { feature: FEATURE, key: TRUSTED_HOSTS })
  const isInLink = use(InLinkContext)
  // Set on the outer span as well, where presses on the buttons arrive by bubbling: the button's
  // own handler runs first, and the link around is then kept out of it.
  const keepFromLink = useKeepFromLink()
  const [isWanted, setIsWanted] = useState(false)
  const [isSaving, setIsSaving] = useState(false)
  const [problem, setProblem] = useState<string>()

  // A saved boolean wins in both directions, so a saved false holds back pictures even in the
  // reader's own text. Without one the policy decides, and a policy that isn't in the table counts
  // as no.
  const loadsUnasked = typeof autoload === 'boolean' ? autoload : AUTOLOADS[policy] === true
  // The map comes from storage and its shape isn't taken for granted: the host must be an own key
  // with exactly `true`. A host named like an inherited property, say `constructor`, doesn't pass.
  const isTrustedHost = isRecord(trustedHosts) && Object.hasOwn(trustedHosts, host) && trustedHosts[host] === true
  // This return must stay below the hooks, because a press turns it on between two renders and
  // React needs the same hooks in both.
  if (isWanted || loadsUnasked || isTrustedHost) return <ShownImage src={src}>{children}</ShownImage>

  async function trustHost() {
    setIsSaving(true)
    // Takes away the message of an earlier try while the new one runs.
    setProblem(undefined)
    try {
      const { ok, reason } = await setImageKnobMapEntry({
        feature: FEATURE,
        key: TRUSTED_HOSTS,
        entryKey: host,
        entryValue: true,
        userId,
        organizationId,
        note: 'Always show images from this website (image placeholder)',
      })
      // Shows this picture at once, without waiting for `trustedHosts` to bring the new entry. A
      // refusal keeps the notice and gives its reason, or the general text when the reason is
      // empty.
      if (ok) setIsWanted(true)
      else setProblem(reason || NOT_SAVED)
    } catch (error) {
      console.error('[rich-content] saving a trusted image host failed', error)
      setProblem(NOT_SAVED)
    } finally {
      // Runs after success, refusal and error alike, so the button doesn't stay disabled.
      setIsSaving(false)
    }
  }

  const author = policy === 'ai' ? 'written by AI' : 'written by someone else'
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a paragraph.
    // biome-ignore lint/a11y/useKeyWithClickEvents: it only keeps presses from the link around.
    <span
      data-content-chrome=""
      data-rc-remote-image={host}
      role="group"
      aria-label={`Image ${alt ? `“${alt}” ` : ''}from ${host}, not loaded`}
      className="wrap-anywhere my-1 inline-flex max-w-full gap-3 rounded-md border border-border bg-card px-3 py-2 align-top text-card-foreground text-xs"
      // Nothing here looks like a part of the link around.
      onClick={keepFromLink}
    >
      <ImageGlyph aria-hidden className="mt-0.5 size-4 shrink-0 text-muted-foreground" />
      <span className="flex min-w-0 flex-col gap-1.5">
        <span title={`Images from other websites in text ${author} wait for you to show them.`}>
          {alt && <span className="line-clamp-2 font-medium">{alt}</span>}
          <span className="block text-muted-foreground">Image from {host}</span>
        </span>
        <span className="flex flex-wrap items-center gap-2">
          <Button size="chip" variant="primary" onClick={() => setIsWanted(true)}>
            Show image
          </Button>
          {organizationId && userId && (
            <Button size="chip" disabled={isSaving} title={`Always show images from ${host}`} onClick={trustHost}>
              {isSaving ? 'Saving…' : 'Always show'}
            </Button>
          )}
          {!isInLink && (
            <OutboundLink href={src} rel="nofollow" referrerPolicy="no-referrer" className="text-primary-ink underline">
              Open
            </OutboundLink>
          )}
        </span>
        {problem && <SaveFailure message={problem} />}
      </span>
    </span>
  )
}
