import { answered, dbOverHost, listAll, projects } from '@quendal/data'
import { activeOrganizationIds } from '@quendal/data/organizations/active-memberships'
import { annotationsDb, annotationsUserId } from '../host/annotation-access'
import type { ProjectProposal } from './proposal'

const PROJECT_LOOKUP_LIMIT = 8

export interface CreatedTask {
  readonly id: string
  readonly title: string
  readonly description: string | null
  readonly status: string | null
}

export interface CreatedProject {
  readonly id: string
  readonly name: string
  readonly slug: string | null
  readonly description: string | null
  readonly startDate: string | null
  readonly targetDate: string | null
  readonly tasks: readonly CreatedTask[]
}

const COLUMNS = [
  'id',
  'name',
  'slug',
  'description',
  'organization_id',
  'start_date',
  'target_date',
  'created_at',
] as const
const TASK_COLUMNS = ['id', 'project_id', 'title', 'description', 'status', 'created_at'] as const

const plain = (name: string) => name.trim().toLowerCase()

/** Matches the name as it is written. An asterisk can't be escaped there, so it stands for any one character. */
const namePattern = (name: string) => name.replace(/[\\%_]/g, '\\$&').replaceAll('*', '_')

interface Candidate {
  readonly id: string
  readonly tasks: readonly CreatedTask[]
}

/**
 * Picks the project that was made from the proposal, when several have its name: the one that the conversation's ledger
 * names, else the newest that holds a proposed task. `found` has the newest first.
 */
export function pickProject<Project extends Candidate>(
  found: readonly Project[],
  { tasks }: Pick<ProjectProposal, 'tasks'>,
  namedIds: readonly string[],
): Project | null {
  const named = found.find(({ id }) => namedIds.includes(id))
  if (named || tasks.length === 0) return named ?? found[0] ?? null
  const proposed = new Set(tasks.map(({ name }) => plain(name)))
  return found.find((project) => project.tasks.some(({ title }) => proposed.has(plain(title)))) ?? null
}

/**
 * The project of a proposal, once it exists. `namedIds` are the projects that the conversation's ledger names. Only the person's
 * own organizations are searched, since they may have a seat in somebody else's project of the same name.
 */
export async function findCreatedProject(
  proposal: ProjectProposal,
  namedIds: readonly string[] = [],
): Promise<CreatedProject | null> {
  const { name, slug } = proposal
  const db = dbOverHost(await annotationsDb())
  const userId = annotationsUserId()
  const organizationIds = userId === null ? [] : await activeOrganizationIds(db, userId)
  if (organizationIds.length === 0) return null
  const { data: rows } = await answered(() =>
    listAll(
      db,
      projects.projects,
      (all) => {
        const own = all.in('organization_id', organizationIds)
        return slug ? own.eq('slug', slug) : own.ilike('name', namePattern(name))
      },
      {
        columns: COLUMNS,
        orderBy: { column: 'created_at', ascending: false },
        limit: PROJECT_LOOKUP_LIMIT,
        includeArchived: true,
      },
    ),
  )
  const matching = rows?.filter((row) => slug || plain(row.name) === plain(name)) ?? []
  if (matching.length === 0) return null

  const ids = matching.map(({ id }) => id)
  const tasks = await listAll(db, projects.tasks, (all) => all.in('project_id', ids), {
    columns: TASK_COLUMNS,
    orderBy: 'created_at',
  })
  const found = matching.map((row) => ({
    id: row.id,
    name: row.name,
    slug: row.slug,
    description: row.description,
    startDate: row.start_date,
    targetDate: row.target_date,
    tasks: tasks
      .filter((task) => task.project_id === row.id)
      .map(({ id, title, description, status }) => ({ id, title, description, status })),
  }))
  return pickProject(found, proposal, namedIds)
}
