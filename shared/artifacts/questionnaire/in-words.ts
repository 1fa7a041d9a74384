import { heading, listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { otherWords, type QuestionnaireQuestion, questionsOf } from './questions'
import { questionnaireHeader, readQuestionnaire } from './sections'

const questionInWords = ({ key, description, options, range }: QuestionnaireQuestion): string =>
  paragraphs([
    `**${key}**`,
    [range && `${range.min} – ${range.max}`, description].filter(Boolean).join(' · '),
    listOf(options.map((option) => `[ ] ${option}`)),
  ])

/** The questions as one would answer them on paper. */
export function questionnaireInWords(value: Fields): string | undefined {
  const questionnaire = readQuestionnaire(value)
  if (!questionnaire) return undefined
  const { title, description } = questionnaireHeader(questionnaire)
  const questions = questionsOf(questionnaire).map(questionInWords)
  return paragraphs([heading(1, title), description, ...questions, otherWords(questionnaire)])
}
