import type { AppChange } from '../../control/contract'
import type { Database } from '../../database'
import type { AppKind, StartPage } from '../../demo'

interface Company {
  readonly id: string
  readonly name: string
  readonly slug: string
  readonly abbreviation: string
  readonly color: string
}

/** A published app, as one person or a visitor meets it. */
export interface App {
  readonly id: string
  readonly name: string
  readonly kind: AppKind
  readonly start_page: StartPage
  readonly icon: string | null
  readonly chat: boolean
  readonly draft: boolean
  readonly suggestion: string | null
  readonly revision: number
  readonly company: Company | null
  /** Where it stands in the person's list; null when it was not given to them. */
  readonly section: string | null
  /** Whether the person belongs to its company. */
  readonly member: boolean
}

/** Such an app lives on its company's host, and its answer is public: a window must know it before anybody signs in. */
export const isCompanyApp = ({ kind }: App) => kind === 'company' || kind === 'workspace' || kind === 'portal'

/** A portal is for a company's customers, so for anybody who is signed in. */
export const isOpenToPerson = (app: App) =>
  app.section !== null || app.kind === 'portal' || (isCompanyApp(app) && app.member)

const COMPANY = `jsonb_build_object('id', o.id, 'name', o.name, 'slug', o.slug, 'abbreviation', o.abbreviation,
  'color', o.color)`

export class Apps {
  constructor(private readonly database: Database) {}

  all(personId: string | undefined): Promise<App[]> {
    return this.database.rows<App>(
      `select a.*, p.section, case when o.id is not null then ${COMPANY} end as company,
         exists (select from iam.organization_member where organization_id = o.id and user_id = $1) as member
       from web.apps a
         left join iam.organizations o on o.id = a.organization_id
         left join web.app_people p on p.app_id = a.id and p.user_id = $1
       where a.published order by a.position`,
      [personId ?? null],
    )
  }

  async find(id: string, personId: string | undefined): Promise<App | undefined> {
    return (await this.all(personId)).find((app) => app.id === id)
  }

  /** Links name an applet by its own id, which is not that of the app. */
  async idOfApplet(applet: string): Promise<string | undefined> {
    const [app] = await this.database.rows<{ slug: string }>('select slug from app.definition where id::text = $1', [
      applet,
    ])
    return app?.slug
  }

  async companies(): Promise<Company[]> {
    const rows = await this.database.rows<{ company: Company }>(`select ${COMPANY} as company from iam.organizations o`)
    return rows.map(({ company }) => company)
  }

  /** Makes a suggested app the person's own and answers its id. Asked again, it answers the same. */
  async takeSuggestion(key: string, personId: string): Promise<string | undefined> {
    const app = (await this.all(personId)).find(({ suggestion, section }) => suggestion === key && section !== null)
    if (app?.section === 'suggested') {
      await this.database.rows('update web.app_people set section = $3 where app_id = $1 and user_id = $2', [
        app.id,
        personId,
        isCompanyApp(app) ? 'company' : 'yours',
      ])
    }
    return app?.id
  }

  /** A new applet of the person's own, in the organization asked for when it is theirs, else in their first. */
  async make(name: string, icon: string, personId: string, organization: string): Promise<string> {
    const id = crypto.randomUUID()
    await this.database.rows(
      `with made as (
         insert into web.apps (id, name, icon, kind, suggestion, organization_id) values ($1, $2, $3, 'applet', 'applet:' || $1, (
           select o.id from iam.organization_member m join iam.organizations o on o.id = m.organization_id
           where m.user_id = $4 and o.archived_at is null order by $5 in (o.id::text, o.slug) desc, m.created_at limit 1))
         returning id)
       insert into web.app_people select id, $4, 'yours' from made`,
      [id, name, icon, personId, organization],
    )
    return id
  }

  async change(id: string, change: AppChange): Promise<void> {
    const changed = await this.database.row(
      `update web.apps a set revision = revision + 1,
         (name, chat, published) = (select name, chat, published from jsonb_populate_record(a, $2))
       where id = $1 returning id`,
      [id, change],
    )
    if (!changed) throw new Error(`There is no app ${id}.`)
  }
}
