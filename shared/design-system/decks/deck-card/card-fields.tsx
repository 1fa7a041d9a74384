/*
 * Lists the suggested answer with its glyph, the reason and the fields it is given, in that order.
 * The caller picks the fields of the shown side and decides whether the suggestion may be seen,
 * while the reason is taken from the item itself.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { answerRecordOf, edgeOfAnswer } from '@quendal/design-system/deck-rules/answers'
import type { CardField, DeckItem } from '@quendal/design-system/deck-rules/records'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import { AnswerGlyph } from './glyphs'

const Field = ({ label, value }: CardField) => (
  <div className="orvek-sd-field">
    <span className="orvek-sd-label">{label}</span>
    <span className="orvek-sd-value">{value}</span>
  </div>
)

interface CardFieldsProps {
  item: DeckItem
  /**
   * Labels must differ within one list, because they serve as the React keys.
   */
  fields: readonly CardField[]
  labels: DeckLabels
  showsSuggestion: boolean
}

/** Below the answers: what is suggested and why, and the card's own fields. */
export function CardFields({ item, fields, labels, showsSuggestion }: CardFieldsProps) {
  // Stays undefined when the suggestion is not to be shown, which drops its row and leaves the
  // reason and the fields as they are.
  const suggested = showsSuggestion ? answerRecordOf(undefined, item, item.suggested) : undefined
  // With nothing to list, no empty frame is left on the card.
  if (!suggested && !item.reason && fields.length === 0) return null
  return (
    <div className="orvek-sd-fields">
      {suggested && (
        <div className="orvek-sd-field">
          {labels.recommendedChip ? (
            <ControlBadge tone="success" data-sd-recommended="">
              {labels.recommendedChip}
            </ControlBadge>
          ) : (
            <span className="orvek-sd-label">{labels.suggestion}</span>
          )}
          <span className="orvek-sd-suggested" data-tone={suggested.tone}>
            <AnswerGlyph answer={suggested} dir={edgeOfAnswer(item.answers, suggested.id)} />
            {item.suggestedLabel ?? suggested.label}
          </span>
        </div>
      )}
      {item.reason && <Field label={labels.reason} value={item.reason} />}
      {fields.map(({ label, value }) => (
        <Field key={label} label={label} value={value} />
      ))}
    </div>
  )
}
