// Artifacts as markdown, for copies, files and paper. Each is read as its view reads it, so that no word of it is lost.
import { comparisonToMarkdown, decisionTreeToMarkdown } from '@quendal/rich-content/artifacts/block-notes'
import { writeMarkdownTable } from '@quendal/rich-content/artifacts/editors/markdown-table'
import type { ArtifactWriters } from '@quendal/rich-content/artifacts/in-words'
import { type Fields, withRestInLine } from '@quendal/rich-content/written-fields'
import { type CriterionValue, parseComparison } from './comparison/comparison-data'
import { inDollars } from './comparison/cost'
import { parseDecisionTree } from './decision-tree/decision-tree-data'
import { readCards, setWords } from './flashcards/flashcard-set'
import { mathProblemIn, shownMathProblem } from './math-problem/math-problem-data'
import {
  chartOf,
  columnsOf,
  extraOf,
  figuresOf,
  notesOf,
  readDeck,
  type Slide,
  shownTexts,
  slideText,
  tableOf,
} from './presentation/deck-data'
import { withoutLetters } from './quiz/choices'
import { prepareQuiz, type QuizQuestion, quizDataOf } from './quiz/quiz-data'
import { readRecipe } from './recipe/recipe-data'
import { shownText } from './shown-text'
import { normalizeTimeline, type TimelinePeriod } from './timeline/timeline-data'

const inOneLine = (text: string) => text.trim().replace(/\s*\n\s*/g, ' ')
const listOf = (texts: readonly string[]) => texts.map((text) => `- ${inOneLine(text)}`).join('\n')
const heading = (level: number, text: string) => text && `${'#'.repeat(level)} ${inOneLine(text)}`
const paragraphs = (parts: readonly string[]) => parts.filter((part) => part.trim() !== '').join('\n\n')
/** Agents write them with their signs and without. */
const formula = (tex: string) => (tex === '' || tex.includes('$') ? tex : `$$\n${tex}\n$$`)
const letterOf = (place: number) => String.fromCharCode(65 + place)

function tableInWords(table: readonly (readonly string[])[]): string {
  const [headers, ...rows] = table.filter(({ length }) => length > 0).map((cells) => cells.map(inOneLine))
  return headers ? writeMarkdownTable('', { headers, rows }) : ''
}

function answerInWords({ correctAnswer = -1, answerText = '', explanation = '' }: QuizQuestion): string {
  const answer = correctAnswer === -1 ? answerText : letterOf(correctAnswer)
  return [answer, explanation].map(inOneLine).filter(Boolean).join(' – ')
}

/** The answers stand at the end, for whoever wants to try first. */
function quizInWords(value: Fields): string | undefined {
  const quiz = quizDataOf(value, true)
  if (!quiz) return undefined
  const { title, description = '', questions } = prepareQuiz(quiz)
  const asked = questions.map(({ question, options }, index) =>
    [
      `${index + 1}. ${inOneLine(question)}  `,
      ...withoutLetters(options).map((option, place) => `   ${letterOf(place)}. ${inOneLine(option)}  `),
    ].join('\n'),
  )
  const answers = questions.map((question, index) => `${index + 1}. ${answerInWords(question)}`)
  return paragraphs([heading(1, title), description, ...asked, heading(2, 'Answers'), answers.join('\n')])
}

/** The numbers behind a slide's chart. */
function chartInWords(slide: Slide): string {
  const chart = chartOf(slide)
  if (!chart) return ''
  const { title = '', data, xKey, series, pie } = chart
  const columns = pie
    ? [pie.labelKey, pie.valueKey].map((key) => ({ key, label: key }))
    : [{ key: xKey, label: xKey }, ...series]
  const rows = data.map((row) => columns.map(({ key }) => shownText(row[key])))
  return paragraphs([title && `**${title}**`, tableInWords([columns.map(({ label }) => label), ...rows])])
}

function slideInWords(slide: Slide): string {
  const [quote, author, notes] = [slideText(slide, 'quote'), slideText(slide, 'author', 'attribution'), notesOf(slide)]
  const hasColumns = Array.isArray(extraOf(slide, 'columns'))
  return paragraphs([
    heading(2, slideText(slide, 'title')),
    slideText(slide, 'subtitle'),
    slideText(slide, 'description'),
    quote && `> ${inOneLine(quote)}${author && ` — ${author}`}`,
    quote ? '' : author,
    listOf(shownTexts(slide.bullets)),
    listOf(figuresOf(slide).map(({ value, label }) => `**${value}** ${label}`)),
    ...(hasColumns ? columnsOf(slide).flatMap(({ title, bullets }) => [heading(3, title), listOf(bullets)]) : []),
    chartInWords(slide),
    tableInWords(tableOf(slide)),
    shownText(extraOf(slide, 'more')).replaceAll('\n', '  \n'),
    notes && `*Notes: ${inOneLine(notes)}*`,
  ])
}

function slidesInWords(value: Fields): string | undefined {
  const deck = readDeck(value)
  const [first] = deck?.slides ?? []
  if (!deck || !first) return undefined
  const { title = '', about } = deck
  // The first slide often is the title once more.
  return paragraphs([
    title === slideText(first, 'title') ? '' : heading(1, title),
    about,
    ...deck.slides.map(slideInWords),
  ])
}

function periodInWords({ period, description = '', events }: TimelinePeriod): string {
  const told = events.map(({ title, date, category, description, status }) => {
    const when = [date, category].filter(Boolean).join(', ')
    const box = status === 'completed' ? '[x]' : '[ ]'
    return `${box} **${inOneLine(title)}**${when && ` (${when})`}${description && ` – ${description}`}`
  })
  return paragraphs([heading(2, period), description, listOf(told)])
}

function timelineInWords(value: Fields): string | undefined {
  const reading = normalizeTimeline(value)
  if (!('timeline' in reading)) return undefined
  const { title, description = '', periods } = reading.timeline
  // A timeline without periods has one that is called like itself.
  const told = periods.map((period) => periodInWords(period.period === title ? { ...period, period: '' } : period))
  return paragraphs([heading(1, title), description, ...told])
}

function mathProblemInWords(value: Fields): string | undefined {
  const written = mathProblemIn(value)
  if (!written) return undefined
  const { title, description, difficulty, intro, statement, solutions, closing } = shownMathProblem(written)
  const solved = solutions.map(({ task, steps, answer, transition }) =>
    paragraphs([
      heading(2, task),
      ...steps.flatMap((step) => [
        step.title && `**${inOneLine(step.title)}**`,
        formula(step.equation),
        formula(step.simplified),
        step.explanation,
      ]),
      answer && `**Answer:** ${answer}`,
      transition,
    ]),
  )
  const asked = [statement.text, formula(statement.equation), statement.instruction]
  const level = difficulty && `Difficulty: ${difficulty}`
  return paragraphs([heading(1, title), description, level, intro, ...asked, ...solved, closing])
}

const valueInWords = (type: string, value: CriterionValue): CriterionValue => {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  return type === 'cost' && typeof value === 'number' ? inDollars(value) : value
}

function comparisonInWords(value: Fields): string | undefined {
  const comparison = parseComparison(value)
  if (!comparison) return undefined
  const criteria = comparison.criteria.map(({ name, type, values }) => ({
    name,
    values: values.map((each) => valueInWords(type, each)),
  }))
  return comparisonToMarkdown({ ...comparison, criteria })
}

function decisionTreeInWords(value: Fields): string | undefined {
  const tree = parseDecisionTree(value)
  return tree && decisionTreeToMarkdown(tree)
}

const RECIPE_TIMES = { totalTime: 'Total', prepTime: 'Prep', cookTime: 'Cook' } as const

function recipeInWords(value: Fields): string | undefined {
  const recipe = readRecipe(value)
  if (!recipe) return undefined
  const { title, description, yields, ingredients, instructions, notes, more } = recipe
  const times = Object.entries(RECIPE_TIMES).map(([key, label]) => {
    const time = recipe[key as keyof typeof RECIPE_TIMES]
    return time && `${label}: ${time}`
  })
  const needed = ingredients.map(({ amount, item, group = '' }, place) => {
    const isFirst = group !== '' && group !== ingredients[place - 1]?.group
    return `${isFirst ? `\n**${group}**\n\n` : ''}- ${inOneLine([amount, item].filter(Boolean).join(' '))}`
  })
  const steps = instructions.map(({ action, description: how, time }, place) => {
    const said = action && how ? `**${action}** – ${how}` : action || how
    return `${place + 1}. ${inOneLine(said)}${time && ` (${time})`}`
  })
  return paragraphs([
    heading(1, title),
    description,
    [yields, ...times].filter(Boolean).join(' · '),
    needed.length > 0 ? `${heading(2, 'Ingredients')}\n\n${needed.join('\n').trim()}` : '',
    steps.length > 0 ? `${heading(2, 'Instructions')}\n\n${steps.join('\n')}` : '',
    notes && `${heading(2, 'Tips')}\n\n${listOf(notes.split('\n'))}`,
    more.replaceAll('\n', '  \n'),
  ])
}

function flashcardsInWords(value: Fields): string | undefined {
  const cards = readCards(value)
  if (cards.length === 0) return undefined
  const { title, description } = setWords(value)
  const told = cards.map(({ front, back = '', additionalDetails = {} }) => {
    // They stand beside a card, not on it.
    const { topic, difficulty, tags } = additionalDetails
    const beside = withRestInLine('', { topic, difficulty, tags })
    return [`**${inOneLine(front)}**${back && `  \n${back}`}`, beside && `*${beside}*`].filter(Boolean).join('\n\n')
  })
  return paragraphs([heading(1, title), description, ...told])
}

/** By the type of the artifact. All others have the form that values of any kind have. */
export const ARTIFACT_WRITERS: ArtifactWriters = {
  flashcards: flashcardsInWords,
  recipe: recipeInWords,
  comparison: comparisonInWords,
  'decision-tree': decisionTreeInWords,
  quiz: quizInWords,
  presentation: slidesInWords,
  math_problem: mathProblemInWords,
  timeline: timelineInWords,
}
