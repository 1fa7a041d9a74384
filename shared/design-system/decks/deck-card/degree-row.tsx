/*
 * Draws a graded answer as a group of buttons, one for each band if the degree has bands,
 * otherwise one for each value. Both kinds report through onPick, and the row keeps no state: the
 * pressed button follows from current or currentBand, which the caller passes in.
 */
import { bandKey, degreeAnswer, degreeValues, scaleEnds, valueLabel } from '@quendal/design-system/deck-rules/degrees'
import type { Degree } from '@quendal/design-system/deck-rules/records'

interface DegreeRowProps {
  degree: Degree
  /** Whether buttons tell their keys. */
  keys: boolean
  current?: number
  /**
   * Counts from 1, like the number worked out for each band below.
   */
  currentBand?: number
  /** Draws the words for both ends. */
  ends?: boolean
  /**
   * A band button gives its value and its number; a plain value button gives undefined as the
   * band.
   */
  onPick(value: number | undefined, band: number | undefined): void
}

export function DegreeRow({ degree, keys, current, currentBand, ends, onPick }: DegreeRowProps) {
  const { label, tone } = degreeAnswer(degree)
  // When the words for both ends are drawn, the value buttons drop their visible words but keep
  // them in aria-label and title. That is why the line with the ends can be aria-hidden.
  const words = ends ? scaleEnds(degree) : undefined
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
    <div
      role="group"
      className="orvek-sd-degree"
      aria-label={label}
      data-tone={tone}
      data-bands={degree.bands ? '' : undefined}
    >
      {degree.bands
        ? degree.bands.map((band, at) => {
            // The first band is 1 and is marked b1, which keeps it apart from a plain value of 1.
            // The pressed state compares this number and not band.value, so two bands with the
            // same value are not both pressed.
            const number = at + 1
            const key = bandKey(degree, number)
            return (
              <button
                key={number}
                type="button"
                className="orvek-sd-degree-value"
                data-sd-choice=""
                data-sd-degree-value={`b${number}`}
                data-tone={band.tone}
                aria-pressed={number === currentBand}
                aria-keyshortcuts={keys ? key : undefined}
                aria-label={[key, band.label].filter(Boolean).join(' ')}
                title={[key, band.label].filter(Boolean).join(' · ')}
                onClick={() => onPick(band.value, number)}
              >
                <b>{key}</b>
                <span>{band.label}</span>
              </button>
            )
          })
        : degreeValues(degree).map((value) => {
            // Only whole values from 0 to 9 are announced as shortcuts, since those are single
            // digit keys: 7 is, while 10, -1 and 2.5 are not.
            const word = valueLabel(degree, value)
            return (
              <button
                key={value}
                type="button"
                className="orvek-sd-degree-value"
                data-sd-choice=""
                data-sd-degree-value={value}
                aria-pressed={value === current}
                aria-keyshortcuts={keys && Number.isInteger(value) && value >= 0 && value <= 9 ? `${value}` : undefined}
                aria-label={word ? `${value} ${word}` : `${value}`}
                title={word ? `${value} · ${word}` : `${value}`}
                onClick={() => onPick(value, undefined)}
              >
                <b>{value}</b>
                {word && !words && <span>{word}</span>}
              </button>
            )
          })}
      {words && (
        <div className="orvek-sd-degree-ends" data-testid="swipe-deck-degree-ends" aria-hidden>
          <span data-end="low">{words.low}</span>
          <span data-end="high">{words.high}</span>
        </div>
      )}
    </div>
  )
}
