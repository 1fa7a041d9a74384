/*
 * Finds the feature area, with its colour, for the type of a record. The areas are written down
 * with their types, which is easy to maintain, and turned around once at load into a map from type
 * to area. A lookup goes from the type to the area's id, and from there to its row in the feature
 * table.
 */
import { FEATURE_TABLE } from '@quendal/icons/app-icons'

/** The feature areas with the types of their records. An area's mark and colour stand in the feature table. */
const AREAS: Readonly<Record<string, readonly string[]>> = {
  docs: ['document', 'udt_document', 'document_page'],
  sheets: ['workbook', 'workbook_sheet'],
  data: ['table', 'table_column', 'table_schema', 'table_row', 'table_cell', 'dataset', 'dataset_cell', 'record'],
  drive: ['file', 'media', 'file_page', 'folder'],
  forms: ['form', 'form_response', 'survey'],
  notes: ['note', 'notebook'],
  slides: ['presentation', 'slide'],
  diagrams: ['diagram', 'graph'],
  canvas: ['canvas', 'canvas_item'],
  templates: ['template', 'content_template'],
  backups: ['backup', 'snapshot'],

  agents: ['agent', 'agent_app', 'agent_definition', 'agent_version'],
  chat: ['conversation', 'message', 'chat'],
  applets: ['applet', 'app'],
  workflows: ['workflow', 'workflow_run', 'workflow_step'],
  decisions: ['decision'],
  mandates: ['mandate', 'mandate_run'],
  connectors: ['connector', 'connection', 'integration', 'mcp_server'],
  code: ['code_file', 'repository', 'sandbox'],
  artifacts: ['artifact'],
  prompts: ['prompt', 'prompt_variable', 'shortcut'],
  skills: ['skill', 'tool'],
  automations: ['automation', 'schedule'],
  triggers: ['trigger', 'webhook'],
  evaluations: ['evaluation', 'evaluation_run'],
  context: ['context_item', 'context_value', 'scope', 'scope_type'],

  calendar: ['event', 'calendar_event', 'appointment'],
  tasks: ['task', 'subtask', 'pick_list', 'structured_list', 'picklist', 'checklist'],
  projects: ['project', 'milestone'],
  boards: ['board', 'board_card'],
  dashboards: ['dashboard', 'chart', 'metric', 'kpi'],
  pages: ['page', 'html_page', 'site_page'],
  goals: ['goal', 'objective'],
  reminders: ['reminder'],
  ideas: ['idea'],
  approvals: ['approval', 'approval_request'],
  mail: ['email', 'mail_thread'],
  contacts: ['contact', 'person', 'client'],
  research: ['research_topic', 'research_source', 'url'],
  education: ['lesson', 'course'],
  transcripts: ['transcript', 'transcript_segment', 'session_transcript', 'transcript_session', 'studio_session'],
  flashcards: ['flashcard', 'flashcard_set'],
  quizzes: ['quiz', 'quiz_set'],
  organizations: ['organization', 'team', 'department'],
}

/**
 * The docs entry, for example, becomes the pairs document → docs, udt_document → docs and
 * document_page → docs. A type listed under two areas would silently go to the later one, so each
 * should stand in one list only. A map also finds nothing for names such as "constructor", which a
 * plain object would inherit.
 */
const AREA_OF_TYPE: ReadonlyMap<string, string> = new Map(
  Object.entries(AREAS).flatMap(([area, types]) => types.map((type) => [type, area] as const)),
)

export interface Area {
  /**
   * The key of the area in the list above and in the feature table, so both must spell it alike.
   */
  readonly id: string
  readonly color: string
}

/** The area that records of the type belong to. */
export function areaOfType(type: string): Area | undefined {
  // The match is exact: "task" leads to tasks, but "Task" and the area's own name "tasks" find
  // nothing.
  const id = AREA_OF_TYPE.get(type)
  const row = id === undefined ? undefined : FEATURE_TABLE[id]
  // The colour is taken by position, so this depends on the order of a row in the feature table.
  // An area without a row there counts as unknown, just like an unknown type.
  return id !== undefined && row ? { id, color: row[2] } : undefined
}
