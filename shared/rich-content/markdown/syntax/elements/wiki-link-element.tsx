/*
 * Draws a wiki link according to what the app knows of its target. Without a binding it is just
 * its words; otherwise useWikiTarget tells whether the target is still being resolved, missing,
 * unavailable or found. A missing note becomes a button that creates it, and the address that
 * comes back is kept in ResolvedWikiLink, which from then on draws a link. The data-wikilink
 * attribute carries the state in all these cases.
 */
import { Button } from '@quendal/design-system/control-button'
import { CircleAlertGlyph } from '@quendal/icons/glyphs'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { toast } from '@quendal/kit/notify'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { createNote, useWikiTarget } from '@quendal/rich-content/blocks/app-bindings/references'
import { type ReactNode, useRef, useState } from 'react'
import { LINK_LOOK } from '../looks'

interface WikiLinkProps {
  'data-target'?: string
  children?: ReactNode
}

const DOTTED = 'underline decoration-dotted underline-offset-2'

/** A link to a note or record by its name. */
export function WikiLinkElement({ 'data-target': target = '', children }: WikiLinkProps) {
  // Nobody was asked, so the link is only its words.
  if (!useHasAppBinding('useWikiTarget')) return <span data-wikilink="">{children}</span>
  return <ResolvedWikiLink target={target}>{children}</ResolvedWikiLink>
}

function ResolvedWikiLink({ target, children }: { target: string; children: ReactNode }) {
  const found = useWikiTarget(target)
  // The address is kept with its target, so if this element is later given another target, it
  // doesn't link to the note created for the earlier one.
  const [created, setCreated] = useState<{ target: string; address: string }>()
  const look = (state: string) => ({ 'data-wikilink': state, 'data-content-chrome': '' })
  // Asked before the lookup's answer, which may still say "missing" right after the note was
  // created.
  if (created?.target === target) {
    return (
      <WebPageLink href={created.address} className={LINK_LOOK} {...look('found')}>
        {children}
      </WebPageLink>
    )
  }
  if (!found) {
    return (
      <span aria-busy className={DOTTED} {...look('resolving')}>
        {children}
      </span>
    )
  }
  if (found.state === 'missing') {
    return (
      <MissingNote target={target} title={found.title} onCreated={(address) => setCreated({ target, address })}>
        {children}
      </MissingNote>
    )
  }
  if (found.state === 'unavailable') {
    return (
      <span title={`Not available: ${found.message}`} className="text-muted-foreground" {...look('unavailable')}>
        {children}
        <CircleAlertGlyph aria-hidden className="ms-0.5 inline size-3 align-baseline" />
        <span className="sr-only"> (not available)</span>
      </span>
    )
  }
  const { title, typeLabel, address } = found
  // A found record may lack an address. It then keeps its words and a dotted line, with a title
  // that says why there is nothing to open.
  if (address) {
    return (
      <WebPageLink href={address} title={`${typeLabel}: ${title}`} className={LINK_LOOK} {...look('found')}>
        {children}
      </WebPageLink>
    )
  }
  return (
    <span title={`${typeLabel} "${title}" has no page to open`} className={DOTTED} {...look('found-no-page')}>
      {children}
    </span>
  )
}

interface MissingNoteProps {
  target: string
  title: string
  onCreated(address: string): void
  children: ReactNode
}

/** The note of a target such as "Plan#costs" is "Plan". */
const pageOf = (target: string) => target.split('#', 1)[0]?.trim() || target

function MissingNote({ target, title, onCreated, children }: MissingNoteProps) {
  const [isCreating, setIsCreating] = useState(false)
  // The state is set only after the draw, which a second press may come before.
  const isBusy = useRef(false)

  // Failure comes in two ways, as an error in the answer or as a rejection, and both end in a
  // toast. The promise itself therefore doesn't reject, which lets onClick drop it with void.
  async function create() {
    if (isBusy.current) return
    isBusy.current = true
    setIsCreating(true)
    const page = pageOf(target)
    try {
      const { address, error } = await createNote(page)
      if (error) {
        toast.error('Note not created', {
          description: `${page}: ${peopleErrorSentence(error, undefined, { card: true })}`,
        })
      } else {
        toast.success('Note created', { description: page })
        // Without an address there is nothing to link to, so the button stays until useWikiTarget
        // gives another answer.
        if (address) onCreated(address)
      }
    } catch (error) {
      console.error('[wikilink] creating the note failed', error)
      toast.error('Note not created', {
        description: `${title}: ${peopleErrorSentence(error, undefined, { card: true })}`,
      })
    } finally {
      // Released after success and failure alike, so that a failed creation can be tried again
      // with another press.
      isBusy.current = false
      setIsCreating(false)
    }
  }

  return (
    <Button
      variant="link"
      placement="inline"
      underlined
      disabled={isCreating}
      aria-busy={isCreating}
      title={isCreating ? `Creating "${title}"…` : `No page named "${title}" yet. Click to create it.`}
      data-wikilink="missing"
      data-content-chrome=""
      data-touch-exempt=""
      onClick={() => void create()}
    >
      {children}
    </Button>
  )
}
