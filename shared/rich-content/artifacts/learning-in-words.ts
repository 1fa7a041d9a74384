// What people learn with, as markdown. Each answers nothing for a value that it can't read.
import { isRecord, textOf } from '@quendal/kit/unknown-value'

type Value = Readonly<Record<string, unknown>>

const textIn = (value: Value, ...names: readonly string[]): string => {
  const found = names.map((name) => value[name]).find((text) => typeof text === 'number' || (text && !isRecord(text)))
  return found === undefined ? '' : textOf(found).trim()
}
const rowsIn = (value: unknown, name: string): readonly Value[] => {
  const rows = isRecord(value) ? value[name] : undefined
  return Array.isArray(rows) ? rows.filter(isRecord) : []
}
const textsIn = (value: Value, name: string): readonly string[] => {
  const texts = value[name]
  return Array.isArray(texts)
    ? texts.filter((text) => typeof text === 'string' || typeof text === 'number').map(String)
    : []
}
const listOf = (texts: readonly string[]) => texts.map((text) => `- ${text}`).join('\n')
const heading = (level: number, text: string) => text && `${'#'.repeat(level)} ${text}`
const paragraphs = (parts: readonly string[]) => parts.filter((part) => part !== '').join('\n\n')
/** Agents write them with their signs and without. */
const formula = (tex: string) => (tex === '' || tex.includes('$') ? tex : `$$\n${tex}\n$$`)

/** The answers stand at the end, for whoever wants to try first. */
export function quizInWords(quiz: Value): string | undefined {
  const questions = rowsIn(quiz, 'questions')
  if (questions.length === 0) return undefined
  const asked = questions.map((question, index) => {
    const options = textsIn(question, 'options').map(
      (option, place) => `   ${String.fromCharCode(65 + place)}. ${option}  `,
    )
    return [`${index + 1}. ${textIn(question, 'question')}  `, ...options].join('\n')
  })
  const answers = questions.map((question, index) => {
    const answer = [textIn(question, 'correct_answer', 'answer'), textIn(question, 'explanation')].filter(Boolean)
    return `${index + 1}. ${answer.join(' – ')}`
  })
  return paragraphs([heading(1, textIn(quiz, 'title')), ...asked, heading(2, 'Answers'), answers.join('\n')])
}

function slideInWords(slide: Value): string {
  const { extra } = slide
  const figures = rowsIn(extra, 'stats').map((figure) => `**${textIn(figure, 'value')}** ${textIn(figure, 'label')}`)
  const columns = rowsIn(extra, 'columns').flatMap((column) => [
    heading(3, textIn(column, 'title')),
    listOf(textsIn(column, 'bullets')),
  ])
  return paragraphs([
    heading(2, textIn(slide, 'title')),
    textIn(slide, 'subtitle', 'description'),
    textIn(slide, 'quote') && `> ${textIn(slide, 'quote')}`,
    listOf(textsIn(slide, 'bullets')),
    listOf(figures),
    ...columns,
  ])
}

export function slidesInWords(deck: Value): string | undefined {
  const slides = rowsIn(deck, 'slides')
  const [first] = slides
  if (!first) return undefined
  const title = textIn(deck, 'title')
  // The first slide often is the title once more.
  return paragraphs([title === textIn(first, 'title') ? '' : heading(1, title), ...slides.map(slideInWords)])
}

export function timelineInWords(timeline: Value): string | undefined {
  const periods = Array.isArray(timeline.periods) ? rowsIn(timeline, 'periods') : [timeline]
  const told = periods.map((period) => {
    const events = rowsIn(period, 'events').map((event) => {
      const when = textIn(event, 'date', 'when', 'time')
      const more = textIn(event, 'description')
      const box = event.status === 'completed' ? '[x]' : '[ ]'
      return `${box} **${textIn(event, 'title', 'name')}**${when && ` (${when})`}${more && ` – ${more}`}`
    })
    return events.length === 0 ? '' : paragraphs([heading(2, textIn(period, 'period')), listOf(events)])
  })
  return told.join('') === '' ? undefined : paragraphs([heading(1, textIn(timeline, 'title')), ...told])
}

export function mathProblemInWords(value: Value): string | undefined {
  const problem = isRecord(value.math_problem) ? value.math_problem : value
  const { problem_statement: written } = problem
  const statement = isRecord(written) ? written : { text: written }
  const solutions = rowsIn(problem, 'solutions').map((solution) =>
    paragraphs([
      heading(2, textIn(solution, 'task')),
      ...rowsIn(solution, 'steps').flatMap((step) => [
        textIn(step, 'title') && `**${textIn(step, 'title')}**`,
        formula(textIn(step, 'equation')),
        textIn(step, 'explanation'),
      ]),
      textIn(solution, 'solutionAnswer') && `**Answer:** ${textIn(solution, 'solutionAnswer')}`,
    ]),
  )
  const told = [textIn(statement, 'text'), formula(textIn(statement, 'equation')), textIn(statement, 'instruction')]
  if (solutions.length === 0 && told.every((part) => part === '')) return undefined
  return paragraphs([heading(1, textIn(problem, 'title')), ...told, ...solutions])
}
