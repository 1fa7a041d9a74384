import { Button } from '@quendal/design-system/control-button'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { KindScopeCard } from '@quendal/rich-content/contexts/kind-scope'
import { OrvekJson } from '@quendal/rich-content/json/viewer/orvek-json'
import type { QuestionnaireAnswers } from './answers'
import type { QuestionnaireQuestion } from './questions'

interface QuestionnaireDebugViewProps {
  answers: QuestionnaireAnswers
  questions: readonly QuestionnaireQuestion[]
}

/** For those who develop questionnaires: what is stored, and how each question was read. */
export function QuestionnaireDebugView({ answers, questions }: QuestionnaireDebugViewProps) {
  const read = questions.map(({ key, typeText, options, intro, range }) => [
    key,
    { type: typeText, question: key, options, intro, customSettings: range ? { range } : {} },
  ])
  const value = { responses: answers, questions: Object.fromEntries(read) }
  return (
    <KindScopeCard className="flex flex-col gap-3 p-4">
      <div className="flex items-center justify-between gap-2">
        <h3 className="font-semibold">Debug View</h3>
        <Button variant="quiet" onClick={() => copyWithNotice(JSON.stringify(value, null, 2), 'Copied to clipboard')}>
          Copy to Clipboard
        </Button>
      </div>
      <OrvekJson label="Debug" value={value} />
    </KindScopeCard>
  )
}
