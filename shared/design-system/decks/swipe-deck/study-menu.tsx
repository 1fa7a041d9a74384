/*
 * Draws the rows of a deck's menu and the list of its keys. StudyMenu keeps no state: the rows for
 * answered cards and for copying are always there, while the others appear only when their handler
 * is passed. A list made by studyKeys can be passed as keyList, which puts DeckKeyList below the
 * rows.
 */
import { Button } from '@quendal/design-system/control-button'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'

export interface DeckKey {
  /**
   * Also serves as the React key, so it must be unique within a list.
   */
  readonly keys: string
  readonly does: string
}

export function DeckKeyList({ entries }: { entries: readonly DeckKey[] }) {
  return (
    <dl className="orvek-sd-study-keys" aria-label="Keys" data-testid="deck-key-list">
      {entries.map(({ keys, does }) => (
        <div key={keys}>
          <dt>
            <kbd>{keys}</kbd>
          </dt>
          <dd>{does}</dd>
        </div>
      ))}
    </dl>
  )
}

/**
 * Four grades give "1–4"; one grade or none gives "1".
 */
export const studyKeys = (grades: number): DeckKey[] => [
  { keys: 'Space', does: 'Turn' },
  { keys: grades > 1 ? `1–${grades}` : '1', does: 'Grade' },
  { keys: '← →', does: 'Grade' },
  { keys: '↑ ↓', does: 'Later, Skip' },
  { keys: 'K J', does: 'Move' },
  { keys: 'U', does: 'Undo' },
]

/** Makes a button look like a menu's row. */
export const ROW = { variant: 'quiet', placement: 'row', 'data-row-size': 'menu' } as const

interface StudyMenuProps {
  labels: DeckLabels
  onAnswered(): void
  onCopy(): void
  onHelp?(): void
  /**
   * Gets -1 from the back row and 1 from the forward row.
   */
  onBrowse?(by: 1 | -1): void
  /**
   * Left out, it counts as false, so a menu with onBrowse alone shows both rows disabled.
   */
  canBack?: boolean
  canForward?: boolean
  /**
   * Its row only announces G as a shortcut; the key itself has to be handled elsewhere.
   */
  onCards?(): void
  keyList?: readonly DeckKey[]
}

/** What a deck's menu offers besides the host's own rows. */
export function StudyMenu({ labels, onBrowse, onCards, onHelp, keyList, ...props }: StudyMenuProps) {
  return (
    <div className="orvek-sd-study-menu" data-testid="swipe-deck-study-menu">
      {onBrowse && (
        <>
          <Button {...ROW} data-testid="swipe-deck-browse-back" disabled={!props.canBack} onClick={() => onBrowse(-1)}>
            {labels.browseBack}
          </Button>
          <Button
            {...ROW}
            data-testid="swipe-deck-browse-forward"
            disabled={!props.canForward}
            onClick={() => onBrowse(1)}
          >
            {labels.browseForward}
          </Button>
        </>
      )}
      {onCards && (
        <Button {...ROW} aria-keyshortcuts="G" data-testid="swipe-deck-jump" onClick={() => onCards()}>
          {labels.jump}
        </Button>
      )}
      <Button {...ROW} onClick={() => props.onAnswered()}>
        {labels.answered}
      </Button>
      <Button {...ROW} onClick={() => props.onCopy()}>
        {labels.copy}
      </Button>
      {onHelp && (
        <Button {...ROW} onClick={() => onHelp()}>
          {labels.help}
        </Button>
      )}
      {keyList && <DeckKeyList entries={keyList} />}
    </div>
  )
}
