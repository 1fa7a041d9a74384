// Artifacts as markdown, for copies, files and paper. Each is read as its view reads it, so that no word of it is lost.
import { diagramInWords } from '@quendal/diagrams/diagram-artifact/in-words'
import { mermaidInWords } from '@quendal/diagrams/mermaid/words'
import { mapInWords } from '@quendal/diagrams/visual-map/in-words'
import type { ArtifactWriters } from '@quendal/rich-content/artifacts/in-words'
import { inOneLine } from '@quendal/rich-content/artifacts/markdown-parts'
import { chartInWords } from './chart/in-words'
import { comparisonInWords } from './comparison/in-words'
import { decisionTreeInWords } from './decision-tree/in-words'
import { flashcardsInWords } from './flashcards/in-words'
import { placesInWords } from './map/in-words'
import { mathProblemInWords } from './math-problem/in-words'
import { slidesInWords } from './presentation/in-words'
import { progressInWords } from './progress/in-words'
import { questionnaireInWords } from './questionnaire/in-words'
import { quizInWords } from './quiz/in-words'
import { recipeInWords } from './recipe/in-words'
import { statsInWords } from './stats/in-words'
import { readSvgFacts } from './svg/svg-facts'
import { rowsInWords } from './table/in-words'
import { taskListInWords } from './tasks/in-words'
import { timelineInWords } from './timeline/in-words'
import { transcriptInWords } from './transcript/in-words'

/** Their texts are markdown, in which each line stands for itself. */
const linesInWords = (text: string) => text.replaceAll(/(?<=\S)\n(?=\S)/g, '  \n')

/** Only its title: the source says nothing to people, and some of the words in it may not be drawn. */
const svgInWords = (svg: string) => inOneLine(readSvgFacts(svg).title ?? '')

/** Values of all other types have the form that values of any kind have. */
export const ARTIFACT_WRITERS: ArtifactWriters = {
  ofValues: {
    flashcards: flashcardsInWords,
    recipe: recipeInWords,
    comparison: comparisonInWords,
    'decision-tree': decisionTreeInWords,
    quiz: quizInWords,
    presentation: slidesInWords,
    math_problem: mathProblemInWords,
    tasks: taskListInWords,
    timeline: timelineInWords,
    chart: chartInWords,
    map: placesInWords,
    progress: progressInWords,
    questionnaire: questionnaireInWords,
    table: rowsInWords,
    stats: statsInWords,
    transcript: transcriptInWords,
    diagram: diagramInWords,
    visual_map: mapInWords,
  },
  ofTexts: {
    mermaid: mermaidInWords,
    svg: svgInWords,
    tasks: linesInWords,
    questionnaire: linesInWords,
    transcript: linesInWords,
  },
}
