import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import { withInnerSemicolons } from '../source/as-meant'
import type { DiagramType } from '../source/diagram-types'
import { mapBodyLines } from '../source/front-matter'
import { replaceOutsideLabels } from './labels'
import { escapeInnerQuotes, quoteUnsafeLabels } from './quote-labels'
import { quoteRemainingLabels } from './quote-remaining-labels'
import { pieSlice, quoteChartNames, quoteQuadrantNames, sankeyRow, withScaledPlaces } from './slips/charts'
import { withJoinedTargets, withoutEmptyLabels, withoutLostLinkStyles, withWholeLinks } from './slips/flowchart'
import { withHeader } from './slips/header'
import { timelineLine, withMainBranch } from './slips/plans'
import { closeFragments, withColon, withoutLostDeactivations } from './slips/sequence'
import {
  closeClassBodies,
  entityLine,
  entityNames,
  quoteBranch,
  quoteRequirement,
  withClassTypes,
} from './slips/structures'

export interface DiagramFix {
  readonly rule: string
  /** What it did, in a sentence. */
  readonly detail: string
}

interface RepairRule extends DiagramFix {
  /** `error` is why the renderer can't read the text as it is. */
  apply(source: string, error?: string): string
}

interface TargetedRule extends RepairRule {
  /** The only types of diagram that it helps. */
  readonly types?: readonly DiagramType[]
}

const FENCE_LANGUAGES = ['', 'mermaid', 'mmd']

function withoutFence(source: string): string {
  const fence = parseSoleFence(source)
  return fence && FENCE_LANGUAGES.includes(fence.lang.toLowerCase()) ? fence.body : source
}

/** Dashes of all lengths become short ones where they belong to an arrow. */
const withPlainArrows = (source: string): string =>
  source.replace(/[-–—=.]+/g, (run, at: number) =>
    source[at + run.length] === '>' || source[at - 1] === '<' ? run.replace(/[–—]/g, '-') : run,
  )

/** Slips that no diagram means. They are mended first, all of them, in this order. */
export const CLEANUP_RULES: readonly RepairRule[] = [
  {
    rule: 'strip-wrapping-fence',
    detail: 'Removed a stray ```mermaid fence wrapped around the diagram body',
    apply: withoutFence,
  },
  {
    rule: 'normalize-whitespace',
    detail: 'Normalized line endings and removed BOM/zero-width characters',
    apply: (source) =>
      source
        .replace(/\r\n?/g, '\n')
        .replace(/\u200B|\u200C|\u200D|\uFEFF/g, '')
        .replace(/^\n+/, ''),
  },
  {
    rule: 'replace-smart-quotes',
    detail: 'Replaced smart quotes with straight quotes',
    apply: (source) => source.replace(/[“”]/g, '"').replace(/[‘’]/g, "'"),
  },
  {
    rule: 'convert-newline-escapes',
    detail: String.raw`Converted literal \n line-break escapes to <br/> (mermaid uses <br/>, not \n)`,
    apply: (source) => source.replace(/(?:\\r)?\\n/g, '<br/>'),
  },
  {
    rule: 'decode-arrow-entities',
    detail: 'Decoded HTML-escaped arrows (--&gt; → -->)',
    apply: (source) => source.replaceAll('&gt;', '>').replace(/&lt;(?=-|br\b)/g, '<'),
  },
  {
    rule: 'normalize-arrow-dashes',
    detail: 'Replaced en/em dashes inside arrows with ASCII hyphens (—> → -->)',
    apply: withPlainArrows,
  },
  {
    rule: 'find-header',
    detail: "Began with the diagram's type, without words above it",
    apply: withHeader,
  },
]

const lineRule =
  (rewrite: (line: string) => string) =>
  (source: string): string =>
    mapBodyLines(source, rewrite)

const withLongArrows = (line: string): string =>
  replaceOutsideLabels(
    replaceOutsideLabels(line, /(?<=\s)=>(?=\s)/g, () => '-->'),
    /[^-<>.]->[^>]/g,
    (found) => found.replace('->', '-->'),
  )

/** Descriptions and the titles of subgraphs, in which "end" is an ordinary word. */
const WORDED_LINE = /^\s*(?:accTitle|accDescr|subgraph\s+(?!\s|end\s*(?:\[|$)))/

const withoutEndIds = (line: string): string =>
  line.trim() === 'end' || WORDED_LINE.test(line)
    ? line
    : replaceOutsideLabels(line, /(?<![^\s>])end(?=[[({\s]|$)/g, () => 'end_node')

const COMMAND_LINE = /^\s*(?:style|class|classDef|click|linkStyle|subgraph)\b/

/** A box without a label shows its name, and so would show the new one. */
function withEndRenamed(source: string): string {
  const renamed = mapBodyLines(source, withoutEndIds)
  if (renamed === source || /(?<!\w)end_node\s*[[({]/.test(renamed)) return renamed
  let isLabelled = false
  return mapBodyLines(renamed, (line) => {
    if (isLabelled || COMMAND_LINE.test(line)) return line
    return replaceOutsideLabels(line, /(?<![^\s>])end_node(?!\w)/g, (found) => {
      if (isLabelled) return found
      isLabelled = true
      return 'end_node["end"]'
    })
  })
}

function closeSubgraphs(source: string): string {
  const opened = source.match(/^[ \t]*subgraph\b/gm)?.length ?? 0
  const closed = source.match(/^[ \t]*end[ \t]*$/gm)?.length ?? 0
  return source + '\nend'.repeat(Math.max(0, opened - closed))
}

const ARROW_SIGN = /[→⟶⇒⟹➜➔]/g

const FLOWCHART = ['flowchart'] as const

/** Tried one after the other, each on what the ones before it have left, until the diagram can be read. */
export const REPAIR_RULES: readonly TargetedRule[] = [
  {
    rule: 'header-own-line',
    types: FLOWCHART,
    detail: 'Moved the diagram header onto its own line',
    apply: lineRule((line) =>
      line.replace(/^(\s*)(flowchart|graph)[ \t]+(TB|TD|LR|RL|BT)[ \t]+(?=\S)/, '$1$2 $3\n$1  '),
    ),
  },
  {
    rule: 'fix-comment-syntax',
    detail: 'Converted // and # comment lines to %% comments',
    apply: lineRule((line) => line.replace(/^(\s*)(?:\/\/|#)(?!#)[ \t]?/, '$1%% ')),
  },
  {
    rule: 'strip-list-bullets',
    detail: 'Removed markdown list bullets the model added before statements',
    apply: lineRule((line) => line.replace(/^(\s*)[-*][ \t]+(?=\w)/, '$1')),
  },
  {
    rule: 'fix-arrow-typos',
    types: FLOWCHART,
    detail: 'Repaired arrow syntax (-> and => become -->)',
    apply: lineRule(withLongArrows),
  },
  {
    rule: 'quote-unsafe-labels',
    types: FLOWCHART,
    detail: 'Quoted node labels containing special characters',
    apply: lineRule(quoteUnsafeLabels),
  },
  {
    rule: 'fix-reserved-end',
    types: FLOWCHART,
    detail: 'Renamed reserved node id "end" (lowercase "end" breaks flowcharts)',
    apply: withEndRenamed,
  },
  {
    rule: 'strip-markdown-emphasis',
    detail: 'Removed **bold** / __underline__ markers inside labels',
    apply: lineRule((line) => line.replace(/\*\*([^*]+)\*\*/g, '$1').replace(/__([^_]+)__/g, '$1')),
  },
  {
    rule: 'remove-trailing-commas',
    types: ['pie', 'xychart'],
    detail: 'Removed trailing commas after data values',
    apply: lineRule((line) => line.replace(/,\s*$/, '')),
  },
  {
    rule: 'balance-subgraph-end',
    types: FLOWCHART,
    detail: 'Appended missing `end` for an unclosed subgraph',
    apply: closeSubgraphs,
  },
  {
    rule: 'escape-inner-quotes',
    types: FLOWCHART,
    detail: 'Escaped quote characters inside quoted labels',
    apply: lineRule(escapeInnerQuotes),
  },
  {
    rule: 'strip-trailing-comments',
    types: FLOWCHART,
    detail: 'Removed comments behind statements',
    apply: lineRule((line) => replaceOutsideLabels(line, /(?<=\S)[ \t]+(?:%%|\/\/|#)(?=\s).*$/g, () => '')),
  },
  {
    rule: 'quote-remaining-labels',
    types: FLOWCHART,
    detail: 'Quoted the labels of lines, round boxes and subgraphs that hold brackets, bars or quotes',
    apply: lineRule(quoteRemainingLabels),
  },
  {
    rule: 'replace-arrow-signs',
    types: ['flowchart', 'state', 'class'],
    detail: 'Replaced arrow signs (→ becomes -->)',
    apply: lineRule((line) => replaceOutsideLabels(line, ARROW_SIGN, () => '-->')),
  },
  {
    rule: 'replace-message-arrows',
    types: ['sequence'],
    detail: 'Replaced arrow signs (→ becomes ->>)',
    apply: lineRule((line) => line.replace(/^([^:]*?)\s*[→⟶⇒⟹➜➔]\s*/, '$1->>')),
  },
  {
    rule: 'complete-links',
    types: FLOWCHART,
    detail: 'Completed lines with words in them (-- no -- becomes -- no ---)',
    apply: lineRule(withWholeLinks),
  },
  {
    rule: 'remove-empty-labels',
    types: FLOWCHART,
    detail: 'Removed labels without words',
    apply: lineRule(withoutEmptyLabels),
  },
  {
    rule: 'remove-lost-link-styles',
    types: FLOWCHART,
    detail: 'Removed styles of lines that are not there',
    apply: withoutLostLinkStyles,
  },
  {
    rule: 'escape-semicolons',
    types: ['sequence'],
    detail: 'Escaped semicolons inside messages',
    apply: lineRule(withInnerSemicolons),
  },
  {
    rule: 'balance-fragment-end',
    types: ['sequence'],
    detail: 'Appended missing `end` for an unclosed alt, loop or other fragment',
    apply: closeFragments,
  },
  {
    rule: 'quote-entity-names',
    types: ['er'],
    detail: 'Quoted the names of entities that hold several words, and removed blanks from types',
    apply: lineRule(entityNames),
  },
  {
    rule: 'complete-entities',
    types: ['er'],
    detail: 'Completed relations without a label, and put keys and remarks of attributes in order',
    apply: lineRule(entityLine),
  },
  {
    rule: 'fix-class-types',
    types: ['class'],
    detail: 'Rewrote types of classes (List<T> becomes List~T~)',
    apply: withClassTypes,
  },
  {
    rule: 'quote-branches',
    types: ['mindmap', 'kanban'],
    detail: 'Quoted branches that hold brackets',
    apply: lineRule(quoteBranch),
  },
  {
    rule: 'fix-slices',
    types: ['pie'],
    detail: 'Quoted the names of slices, and wrote their values as plain numbers',
    apply: lineRule(pieSlice),
  },
  {
    rule: 'quote-quadrant-names',
    types: ['quadrant'],
    detail: 'Quoted names that hold more than words',
    apply: lineRule(quoteQuadrantNames),
  },
  {
    rule: 'quote-chart-names',
    types: ['xychart'],
    detail: 'Quoted names that hold more than words',
    apply: lineRule(quoteChartNames),
  },
  {
    rule: 'join-targets',
    types: FLOWCHART,
    detail: 'Joined several targets of a line (B, C becomes B & C)',
    apply: lineRule(withJoinedTargets),
  },
  {
    rule: 'complete-messages',
    types: ['sequence'],
    detail: 'Completed messages without words',
    apply: lineRule(withColon),
  },
  {
    rule: 'remove-lost-deactivations',
    types: ['sequence'],
    detail: 'Removed the ends of activations that had not begun',
    apply: withoutLostDeactivations,
  },
  {
    rule: 'close-class-bodies',
    types: ['class'],
    detail: 'Added the missing `}` of classes',
    apply: closeClassBodies,
  },
  {
    rule: 'quote-requirements',
    types: ['requirement'],
    detail: 'Quoted what is said of requirements',
    apply: lineRule(quoteRequirement),
  },
  {
    rule: 'complete-periods',
    types: ['timeline'],
    detail: 'Escaped the colons of times, and gave the others their blanks',
    apply: lineRule(timelineLine),
  },
  {
    rule: 'name-main-branch',
    types: ['git'],
    detail: 'Called the first branch main',
    apply: withMainBranch,
  },
  {
    rule: 'scale-places',
    types: ['quadrant'],
    detail: 'Brought places between 0 and 1',
    apply: withScaledPlaces,
  },
  {
    rule: 'write-streams-as-rows',
    types: ['sankey'],
    detail: 'Wrote streams as rows with commas',
    apply: lineRule(sankeyRow),
  },
]
