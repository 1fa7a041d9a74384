/*
 * Draws the card for a change that an agent proposes: its title, its items and the control that
 * applies it. The outer component settles which host the card sees and keys the inner one by
 * person, directive and conversation, so a change in that key starts the card's state afresh. The
 * inner component passes the apply state to the control and its phase to the rows of existing
 * records, which report back when their item would change nothing. Once applied within a
 * conversation, the card folds to a single line that can be opened again.
 */
import type { DecodedDirective } from '@quendal/content-ir/directives'
import { Card } from '@quendal/design-system/card'
import { Button } from '@quendal/design-system/control-button'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { DirectiveHostProvider, glyphForOperation, useConversationScope } from '@quendal/icons/directives'
import { ChevronDownGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { useCallback, useId, useMemo, useState, useSyncExternalStore } from 'react'
import { directiveKeyOf, recordIdOf } from './apply'
import { DirectiveApplyControl } from './apply-control'
import { personOfOutcomes, subscribeOutcomes } from './apply-state'
import { countOfItems, useCardWords } from './card-words'
import { fieldChanges } from './field-changes'
import { useDirectives } from './host'
import { fromHost, HostPart } from './host-calls'
import { DirectiveItemRow } from './item-row'
import { ITEMS_SHOWN } from './shown-items'
import { DirectiveTargetRow } from './target-row'
import { phaseOf, useDirectiveApply } from './use-directive-apply'

interface DirectiveCardProps {
  directive: DecodedDirective
}

/** The places of the items that would change nothing, since their records have these values already. */
function useUnchangedItems() {
  // Holds positions in the directive's item list, which works because the items of a card keep
  // their places.
  const [unchanged, setUnchanged] = useState<ReadonlySet<number>>(new Set())
  // Keeps one identity across renders, so a row can depend on it in an effect without running that
  // effect each time.
  const onUnchanged = useCallback((index: number, isUnchanged: boolean) => {
    setUnchanged((before) => {
      // Returning the same set lets React skip the render. A new set for every repeated report
      // could set off renders without end.
      if (before.has(index) === isUnchanged) return before
      // Copied, since React compares state by identity and would miss a change made to the old
      // set.
      const after = new Set(before)
      if (isUnchanged) after.add(index)
      else after.delete(index)
      return after
    })
  }, [])
  return { unchanged, onUnchanged }
}

function CardOfDirective({ directive, isCurrent }: DirectiveCardProps & { isCurrent(): boolean }) {
  const { directiveClass, noun, items, slug, shell } = directive
  const { renderCopy } = useDirectives()
  const { conversationId } = useConversationScope()
  const words = useCardWords(directive)
  const { apply, state, isAskedAgain } = useDirectiveApply(directive)
  const phase = phaseOf(state)
  const [isExpanded, setExpanded] = useState(false)
  const { unchanged, onUnchanged } = useUnchangedItems()
  // The title and the list together describe the apply control, so these ids must stay on the
  // elements that it names.
  const [titleId, bodyId, itemsId] = [useId(), useId(), useId()]

  // True if the item's row has reported it unchanged, or if the item has no fields to set. Rows
  // report only while they are drawn, so an item behind "Show more" counts by its fields alone
  // until the list is expanded.
  const setsNothing = (index: number) => unchanged.has(index) || fieldChanges(items[index] ?? {}).length === 0
  // The length check matters because `every` is true for an empty list. Only updates qualify,
  // since creating or deleting has an effect even without changed fields.
  const changesNothing =
    directiveClass === 'update' && items.length > 0 && items.every((_, index) => setsNothing(index))
  // Outside a conversation the card stays unfolded after it was applied.
  const isFolded = phase.at === 'applied' && !!conversationId
  // One flag serves both forms: it opens a folded card and lengthens an unfolded one. A folded
  // card has its body drawn only when expanded, and so shows all items at once.
  const shown = isExpanded ? items : items.slice(0, ITEMS_SHOWN)
  // Zero or negative when everything fits, so the button below checks for more than zero. Seven
  // items with a limit of five would give "Show 2 more".
  const hidden = items.length - ITEMS_SHOWN
  const toggle = () => setExpanded(!isExpanded)
  const Glyph = glyphForOperation(directiveClass, noun)

  return (
    <Card
      size="sm"
      padding="sm"
      className="@container flex w-full flex-col gap-2 text-callout"
      data-directive={slug}
      data-directive-folded={isFolded ? (isExpanded ? 'open' : 'line') : undefined}
    >
      <div className="flex min-w-0 flex-wrap items-center gap-x-2 gap-y-1.5">
        <span id={titleId} className="flex min-w-0 max-w-full grow flex-wrap items-center gap-x-2">
          <Glyph className="size-4 shrink-0 text-muted-foreground" />
          <span className="wrap-anywhere min-w-0 text-headline">{words.title}</span>
          {words.family && <span className="text-muted-foreground">{words.family}</span>}
          {isFolded ? (
            <Button
              variant="link"
              placement="inline"
              aria-expanded={isExpanded}
              aria-controls={isExpanded ? bodyId : undefined}
              onClick={toggle}
            >
              {countOfItems(items.length)}
            </Button>
          ) : (
            <span className="text-muted-foreground">{countOfItems(items.length)}</span>
          )}
        </span>
        <HostPart
          name="renderCopy"
          draw={renderCopy}
          props={{ label: words.title, value: shell, size: 'icon' as const }}
        />
        <DirectiveApplyControl
          {...{ directive, apply, state, isAskedAgain, changesNothing, isCurrent }}
          nounLabel={words.noun}
          describedBy={`${titleId} ${itemsId}`}
        />
      </div>
      {(!isFolded || isExpanded) && (
        <div id={bodyId} className="flex min-w-0 flex-col items-start gap-1">
          {items.length === 0 && <p className="text-muted-foreground">No items — nothing would be written.</p>}
          {shown.length > 0 && (
            // The engine leaves lists out of what describes a button, unless they are named themselves.
            <ul id={itemsId} className="flex w-full min-w-0 flex-col gap-1">
              {shown.map((item, index) => {
                const place = { directive, item, index, total: items.length, words }
                const changesRecord = directiveClass === 'update' || directiveClass === 'delete'
                // Only an update or a deletion refers to an existing record. Other items, and
                // those whose record id can't be read, get the plain row, which takes no part in
                // reporting unchanged values.
                const id = changesRecord ? recordIdOf(item) : null
                // biome-ignore-start lint/suspicious/noArrayIndexKey: the items of one card never change places.
                return id === null ? (
                  <DirectiveItemRow key={index} {...place} />
                ) : (
                  <DirectiveTargetRow key={index} {...place} {...{ id, phase, onUnchanged }} />
                )
                // biome-ignore-end lint/suspicious/noArrayIndexKey: as above.
              })}
            </ul>
          )}
          {!isFolded && (hidden > 0 || isExpanded) && (
            <Button
              variant="link"
              icon={isExpanded ? <ChevronDownGlyph /> : <ChevronRightGlyph />}
              aria-expanded={isExpanded}
              onClick={toggle}
            >
              {isExpanded ? 'Show less' : `Show ${hidden} more`}
            </Button>
          )}
        </div>
      )}
    </Card>
  )
}

/** The host of the page, without `confirm` for a directive that it can't carry out. */
function useHostFor({ slug }: DecodedDirective) {
  const host = useDirectives()
  // Keeps the reduced copy stable between renders, as a new object each time would make everything
  // that reads the host render again.
  return useMemo(() => {
    // A host that doesn't offer the check counts as able. One that does must answer exactly true,
    // so undefined or any other value withdraws `confirm`.
    const canCarryOut = !host.carriesOut || fromHost('carriesOut', host.carriesOut, slug) === true
    return canCarryOut ? host : { ...host, confirm: undefined }
  }, [host, slug])
}

/** A change that an agent proposes, and the button that makes it. */
export function DirectiveActionCard({ directive }: DirectiveCardProps) {
  const host = useHostFor(directive)
  const { conversationId } = useConversationScope()
  // Renders anew when the recorded person changes. The same reader also serves as the snapshot for
  // server rendering.
  const person = useSyncExternalStore(subscribeOutcomes, personOfOutcomes, personOfOutcomes)
  // Used as the React key below, so a new value mounts a new card and drops the expanded state and
  // the unchanged items of the old one.
  const key = `${person} ${directiveKeyOf(directive, conversationId)}`
  // Lets a card that has been replaced find that out: its `isCurrent` compares the key it was
  // drawn with to the latest one, and turns false even for work still under way.
  const latestKey = useLatestRef(key)
  // Another directive, or another person, begins anew.
  return (
    <DirectiveHostProvider host={host}>
      <CardOfDirective key={key} directive={directive} isCurrent={() => latestKey.current === key} />
    </DirectiveHostProvider>
  )
}
