/*
 * Draws a note inside another text. Once the target is resolved, a block embed becomes a card that
 * loads the note's body and hands it to the chat Markdown, which may hold further embeds. The ids
 * of the notes being drawn travel down by context, and an embed whose note is already among them
 * becomes a link. Targets that are missing, unavailable or still being resolved are left to
 * WikiLinkElement in a dashed box.
 */
import { cn } from '@quendal/design-system/cn'
import { ErrorActions } from '@quendal/design-system/errors'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { FileTextGlyph } from '@quendal/icons/glyphs'
import { errorMessageText } from '@quendal/kit/error-sentences'
import { clientLazy } from '@quendal/kit/lazy'
import { sharedContext } from '@quendal/kit/shared-context'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import {
  loadNoteBody,
  type NoteBody,
  useWikiTarget,
  type WikiTarget,
} from '@quendal/rich-content/blocks/app-bindings/references'
import { loadChatMarkdown } from '@quendal/rich-content/late-parts'
import { type ReactNode, use, useEffect, useMemo, useState } from 'react'
import { LINK_LOOK } from '../looks'
import { WikiLinkElement } from './wiki-link-element'

/** The notes that are being drawn around a text. One of them in itself would go on without end. */
const NotesAroundContext = sharedContext<readonly string[]>('@quendal/rich-content/notes-around', [])

const NestedMarkdown = clientLazy(loadChatMarkdown, {
  placeholder: ({ children }) => <div className="whitespace-pre-wrap">{children}</div>,
})

interface WikiEmbedProps {
  'data-target'?: string
  'data-block'?: unknown
  children?: ReactNode
}

export function WikiEmbed(props: WikiEmbedProps) {
  // The check stands in a component of its own so that useWikiTarget is called just where the app
  // has bound it, without a hook behind a condition.
  if (!useHasAppBinding('useWikiTarget')) return <WikiLinkElement {...props} />
  return <ResolvedEmbed {...props} />
}

function ResolvedEmbed({ 'data-target': target = '', 'data-block': block, children }: WikiEmbedProps) {
  const found = useWikiTarget(target)
  const notesAround = use(NotesAroundContext)
  // The value may come as a boolean or as attribute text, so the word "false" counts as no block,
  // while an empty attribute counts as one.
  const isBlock = block !== undefined && block !== false && block !== 'false'
  // An embed among words stands in a paragraph, which holds no box.
  const Box = isBlock ? 'div' : 'span'
  // This ends the recursion. It compares ids and not targets, so a note is also recognized under
  // another name, and a circle such as A in B in A stops at the second A.
  if (found?.state === 'found' && !notesAround.includes(found.id)) {
    return <NoteCard note={found} isBlock={isBlock} />
  }
  // A found note gets this far only if it is already being drawn around this place. It is then
  // shown as a bare link, without the dashed box.
  const isInItself = found?.state === 'found'
  return (
    <Box
      data-wiki-embed={found?.state ?? 'resolving'}
      data-content-chrome=""
      className={cn(!isInItself && 'rounded-lg border border-dashed border-border px-2 py-1', isBlock && 'my-4')}
    >
      <WikiLinkElement data-target={target}>{children}</WikiLinkElement>
    </Box>
  )
}

type FoundNote = Extract<WikiTarget, { state: 'found' }>

/**
 * An embed among words gets the title row alone. The body is neither loaded nor drawn for it, as a
 * span in a paragraph can't hold its blocks.
 */
function NoteCard({ note, isBlock }: { note: FoundNote; isBlock: boolean }) {
  const { title, typeLabel, address } = note
  const Box = isBlock ? 'div' : 'span'
  return (
    <Box
      data-wiki-embed="found"
      data-content-chrome=""
      className={cn('rounded-lg border border-border', isBlock ? 'my-4 block' : 'inline-block align-baseline')}
    >
      <span className="flex min-w-0 items-center gap-2 px-3 py-1.5 text-sm">
        <FileTextGlyph aria-hidden className="size-4 shrink-0" />
        <span className="wrap-anywhere min-w-0 font-medium">{title}</span>
        <span className="text-muted-foreground">{typeLabel}</span>
        {address && (
          <WebPageLink href={address} className={cn(LINK_LOOK, 'ms-auto')}>
            Open
          </WebPageLink>
        )}
      </span>
      {isBlock && <EmbeddedNote id={note.id} />}
    </Box>
  )
}

/** Nothing while the note is on its way. What comes for an earlier note is passed over. */
function useEmbeddedNoteBody(id: string): NoteBody | undefined {
  // The answer keeps the id it belongs to. After a change of id the old body is thus hidden at
  // once, before the effect has loaded the new one.
  const [answer, setAnswer] = useState<{ id: string; note: NoteBody }>()
  useEffect(() => {
    let isCurrent = true
    const settle = (note: NoteBody) => isCurrent && setAnswer({ id, note })
    // A rejected load becomes a note with an error, so the caller has one shape to read for both
    // outcomes.
    loadNoteBody(id).then(settle, (error: unknown) => settle({ error: errorMessageText(error) }))
    return () => {
      isCurrent = false
    }
  }, [id])
  return answer?.id === id ? answer.note : undefined
}

function EmbeddedNote({ id }: { id: string }) {
  const note = useEmbeddedNoteBody(id)
  const around = use(NotesAroundContext)
  // Memoized so that a redraw with the same notes keeps the same array and doesn't make the
  // context's readers draw again.
  const notesAround = useMemo(() => [...around, id], [around, id])
  // Three outcomes follow from these: a body with words is drawn, a blank one is called empty, and
  // a missing body counts as a failure even when no error came with it.
  const { body, error } = note ?? {}
  return (
    <div className="border-t border-border px-3 py-2">
      {!note && <Skeleton role="status" aria-label="Loading the embedded note" shape="line" />}
      {note && typeof body !== 'string' && (
        <span className="text-sm">
          {error || 'The note did not load.'}
          <ErrorActions message={error ?? undefined} origin="rich-content/WikiEmbed" />
        </span>
      )}
      {body?.trim() === '' && <span className="text-sm text-muted-foreground">This note is empty.</span>}
      {typeof body === 'string' && body.trim() !== '' && (
        <NotesAroundContext value={notesAround}>
          <NestedMarkdown streaming={false}>{body}</NestedMarkdown>
        </NotesAroundContext>
      )}
    </div>
  )
}
