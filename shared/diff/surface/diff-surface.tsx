/*
 * Picks one of two ways to show a diff and hands the texts to it. At each draw it looks up the
 * host's renderer, and `resolveEngine` decides from the engine asked for, the language, the length
 * of both texts together and whether there is a renderer. The result is drawn at once and reported
 * to the caller in an effect afterwards.
 */
import { useEffect } from 'react'
import { DiffView, type DiffViewProps } from '../view/diff-view'
import { type DiffEngine, isPlainText, type ResolvedEngine, resolveEngine } from './engine-choice'
import { type DiffTheme, heavyDiffRenderer } from './heavy-renderer'

/**
 * The text diff gets all of these. In the code editor, `showLineNumbers`, `syntax` and
 * `clampHeight` have no effect, as they aren't passed on.
 */
type SharedProps = Pick<
  DiffViewProps,
  | 'original'
  | 'modified'
  | 'originalLabel'
  | 'modifiedLabel'
  | 'view'
  | 'defaultView'
  | 'showToolbar'
  | 'showLineNumbers'
  | 'wrap'
  | 'syntax'
  | 'clampHeight'
  | 'className'
>

export interface DiffSurfaceProps extends SharedProps {
  engine?: DiffEngine
  /**
   * Helps to choose the engine. Beyond that, it goes only to the code editor, as do `readOnly` and
   * `theme`, while `textOptions` goes only to the text diff.
   */
  language?: string
  readOnly?: boolean
  theme?: DiffTheme | undefined
  textOptions?: DiffViewProps['diffOptions']
  onEngineResolved?(resolved: ResolvedEngine): void
}

/** Shows what differs between two texts: in the host's code editor where that serves better, else as a text diff. */
export function DiffSurface({
  engine: asked = 'auto',
  language,
  readOnly = true,
  theme,
  textOptions,
  onEngineResolved,
  ...shared
}: DiffSurfaceProps) {
  // The defaults set here reach only the code editor: `shared` goes to `DiffView` without them.
  const { original, modified, view, defaultView = 'split', showToolbar = true, wrap } = shared
  const Heavy = heavyDiffRenderer()
  const { engine, heavyUnavailable } = resolveEngine(asked, language, original.length + modified.length, Heavy !== null)
  // Depends on the two values and not on their object, which would be new at each draw. A caller
  // whose function stays the same hears the first result and then only changes; a new function at
  // each draw is called each time.
  useEffect(() => onEngineResolved?.({ engine, heavyUnavailable }), [engine, heavyUnavailable, onEngineResolved])

  // Without `wrap`, plain text is wrapped and code is not.
  if (Heavy && engine === 'heavy') {
    return (
      <Heavy
        original={original}
        modified={modified}
        language={language}
        originalLabel={shared.originalLabel}
        modifiedLabel={shared.modifiedLabel}
        view={(view ?? defaultView) === 'split' ? 'split' : 'inline'}
        theme={theme}
        readOnly={readOnly}
        wordWrap={wrap ?? isPlainText(language)}
        showLabels={showToolbar}
        className={shared.className}
      />
    )
  }
  // The notice appears only if the code editor was asked for by name; "auto" falls back to the
  // text diff without a word.
  return <DiffView {...shared} diffOptions={textOptions} toolbarSlot={heavyUnavailable && <NoCodeView />} />
}

const NoCodeView = () => (
  <span
    className="rounded bg-warning/15 px-1.5 text-[11px] text-warning-ink"
    title="This surface asked for the code-editor diff, but no heavy diff renderer is registered in this app. One is registered with setHeavyDiffRenderer from @quendal/diff/react. The text diff below is complete and accurate."
  >
    code view unavailable — showing text diff
  </span>
)
