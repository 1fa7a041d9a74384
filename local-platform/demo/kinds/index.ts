import { CONTACT } from './contact'
import { COOKING_RECIPE } from './cooking-recipe'
import { CHART, STATS } from './figures'
import type { DemoKind } from './kind'
import { BERTH, CRATE } from './of-organizations'
import { POSTAL_ADDRESS } from './postal-address'
import { QUIZ_SET } from './quiz-set'
import { CHECKLIST_ITEM, TASK_LIST } from './task-list'

/** The platform's kinds. A new one is a file here and a line in this list. */
export const DEMO_KINDS: readonly DemoKind[] = [
  CONTACT,
  POSTAL_ADDRESS,
  COOKING_RECIPE,
  CHECKLIST_ITEM,
  TASK_LIST,
  QUIZ_SET,
  CHART,
  STATS,
  BERTH,
  CRATE,
]

/** More of them, named `plain_1` and so on, to page through. */
export const DEMO_PLAIN_KINDS = 100
