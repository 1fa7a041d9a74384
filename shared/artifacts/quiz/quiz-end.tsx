/*
 * Shows the end of a quiz: a message and glyph chosen by the score, four tiles with the counts,
 * and the time taken. All figures come ready from `results`; nothing is computed here.
 */
import { KpiGrid, KpiTile } from '@quendal/design-system/kpi'
import { AwardGlyph, BookOpenGlyph, FlameGlyph, StarGlyph, TargetGlyph, ThumbsUpGlyph } from '@quendal/icons/glyphs'
import { formatDurationSeconds } from '@quendal/kit/format-time'
import { type QuizResults, resultMessage } from './quiz-run'

/**
 * Keyed by the icon names that `resultMessage` returns. A new name there needs an entry here, or
 * `Glyph` would be undefined and React could not render it.
 */
const GLYPHS = {
  target: TargetGlyph,
  star: StarGlyph,
  award: AwardGlyph,
  'thumbs-up': ThumbsUpGlyph,
  flame: FlameGlyph,
  'book-open': BookOpenGlyph,
}

export function QuizEnd({ results }: { results: QuizResults }) {
  const { scorePercentage, correctCount, incorrectCount, totalQuestions, totalTimeSpent } = results
  const { message, icon } = resultMessage(scorePercentage)
  const Glyph = GLYPHS[icon]
  return (
    <div className="flex w-full flex-col gap-3">
      <p className="flex items-center justify-center gap-2 font-semibold">
        <Glyph className="orvek-line-icon" />
        {message}
      </p>
      <KpiGrid fill count={4}>
        <KpiTile label="Score" value={`${scorePercentage}%`} />
        <KpiTile label="Correct" value={correctCount} tone="good" />
        <KpiTile label="Incorrect" value={incorrectCount} tone={incorrectCount > 0 ? 'bad' : 'neutral'} />
        <KpiTile label="Questions" value={totalQuestions} />
      </KpiGrid>
      <p className="text-center text-footnote text-label-secondary">
        Time taken: {formatDurationSeconds(totalTimeSpent, { style: 'compact' })}
      </p>
    </div>
  )
}
