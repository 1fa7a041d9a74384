/*
 * Chooses an icon for a person by looking for keywords in what is written about them. The texts
 * are joined into one, and the table is walked from the top until a row has a keyword in it, so it
 * is the order of the rows that decides, not the order of the words. "VP of Sales" gets
 * 'shield-user', since the row with 'vp' stands above the one with 'sales'. Moving a row or adding
 * a short keyword near the top can therefore change the icons of people whom later rows used to
 * catch.
 */
import { type DiagramIcon, iconComponentName } from './icon-names'

/**
 * Keywords have to be in lower case, because the text is lowered before the search and the
 * keywords are not. An empty keyword would be found in every text, and no row below it would be
 * reached.
 */
interface RoleIcon {
  /** Found anywhere in the text, also inside a longer word. */
  readonly keywords: readonly string[]
  /**
   * Several rows may name the same icon. It is the short name, which orgChartIcon turns into the
   * component's name at the end.
   */
  readonly icon: DiagramIcon
}

/** Which icon a person of an org chart gets. The first row with a word of theirs counts. */
export const ORG_ROLE_ICONS: readonly RoleIcon[] = [
  { keywords: ['ceo', 'chief executive', 'founder'], icon: 'crown' },
  { keywords: ['president', 'vp', 'vice president'], icon: 'shield-user' },
  { keywords: ['cfo', 'chief financial', 'finance director'], icon: 'calculator' },
  { keywords: ['cto', 'chief technology', 'tech director'], icon: 'code' },
  { keywords: ['coo', 'chief operating', 'operations director'], icon: 'cog' },
  { keywords: ['cmo', 'chief marketing', 'marketing director'], icon: 'megaphone' },
  { keywords: ['cpo', 'chief product', 'product director'], icon: 'box' },
  {
    keywords: ['ciso', 'chief information security', 'security director', 'security', 'infosec', 'cybersecurity'],
    icon: 'shield',
  },
  { keywords: ['chro', 'chief hr', 'chief people'], icon: 'user-check' },
  { keywords: ['sales', 'business development', 'revenue', 'account executive'], icon: 'trending-up' },
  { keywords: ['account manager', 'client relations', 'relationship manager'], icon: 'user-plus' },
  { keywords: ['marketing', 'brand', 'growth'], icon: 'megaphone' },
  { keywords: ['content', 'copywriter', 'writer'], icon: 'pen-tool' },
  { keywords: ['social media', 'community'], icon: 'globe' },
  { keywords: ['pr', 'public relations', 'communications'], icon: 'radio' },
  { keywords: ['seo', 'sem', 'digital marketing'], icon: 'search' },
  { keywords: ['email marketing', 'campaign'], icon: 'mail' },
  { keywords: ['developer', 'engineer', 'programmer', 'software'], icon: 'code' },
  { keywords: ['frontend', 'front-end', 'front end'], icon: 'monitor' },
  { keywords: ['backend', 'back-end', 'back end'], icon: 'server' },
  { keywords: ['fullstack', 'full-stack', 'full stack'], icon: 'layers' },
  { keywords: ['mobile', 'ios', 'android'], icon: 'phone' },
  { keywords: ['devops', 'site reliability', 'sre'], icon: 'cog' },
  { keywords: ['qa', 'quality assurance', 'test'], icon: 'clipboard-list' },
  { keywords: ['architect', 'principal engineer', 'staff engineer'], icon: 'git-branch' },
  { keywords: ['designer', 'ui', 'ux', 'design'], icon: 'palette' },
  { keywords: ['graphic', 'visual design'], icon: 'camera' },
  { keywords: ['motion', 'animation'], icon: 'film' },
  { keywords: ['data scientist', 'machine learning', 'ml', 'ai'], icon: 'zap' },
  { keywords: ['data analyst', 'analyst', 'analytics'], icon: 'chart' },
  { keywords: ['data engineer', 'database'], icon: 'database' },
  { keywords: ['business intelligence', 'bi'], icon: 'pie-chart' },
  { keywords: ['hr', 'human resources', 'people', 'talent'], icon: 'user-check' },
  { keywords: ['learning', 'training', 'development'], icon: 'graduation-cap' },
  { keywords: ['compensation', 'benefits'], icon: 'award' },
  { keywords: ['customer success', 'csm'], icon: 'heart' },
  { keywords: ['support', 'customer service', 'help desk'], icon: 'headphones' },
  { keywords: ['operations', 'ops'], icon: 'settings' },
  { keywords: ['logistics', 'shipping'], icon: 'package' },
  { keywords: ['warehouse', 'inventory'], icon: 'warehouse' },
  { keywords: ['manufacturing', 'production'], icon: 'factory' },
  { keywords: ['finance', 'financial'], icon: 'dollar-sign' },
  { keywords: ['accounting', 'accountant', 'bookkeeping'], icon: 'calculator' },
  { keywords: ['controller', 'fp&a'], icon: 'pie-chart' },
  { keywords: ['treasury', 'payments'], icon: 'briefcase' },
  { keywords: ['legal', 'counsel', 'attorney', 'lawyer'], icon: 'briefcase' },
  { keywords: ['compliance', 'regulatory'], icon: 'clipboard-list' },
  { keywords: ['contract', 'agreements'], icon: 'file-text' },
  { keywords: ['risk', 'audit'], icon: 'key' },
  { keywords: ['it', 'information technology'], icon: 'monitor' },
  { keywords: ['system', 'infrastructure', 'network'], icon: 'server' },
  { keywords: ['cloud', 'aws', 'azure', 'gcp'], icon: 'cloud' },
  { keywords: ['admin', 'administrative', 'office manager'], icon: 'clipboard-list' },
  { keywords: ['reception', 'receptionist'], icon: 'bell' },
  { keywords: ['research', 'scientist'], icon: 'microscope' },
  { keywords: ['medical', 'healthcare', 'clinical'], icon: 'stethoscope' },
  { keywords: ['construction', 'builder'], icon: 'hammer' },
  { keywords: ['travel', 'tourism'], icon: 'plane' },
  { keywords: ['editorial', 'editor', 'publishing'], icon: 'newspaper' },
  { keywords: ['music', 'audio', 'sound'], icon: 'music' },
  { keywords: ['education', 'teacher', 'instructor'], icon: 'book-open' },
  { keywords: ['e-commerce', 'ecommerce', 'retail'], icon: 'shopping-cart' },
]

/** The icon of a person in an org chart, from what is written about them. */
export function orgChartIcon(...texts: readonly unknown[]): string {
  // What isn't text, or is empty, is left out, so a missing description doesn't put the word
  // "undefined" into the search. The space keeps the last word of one text from running into the
  // first of the next. A keyword of two words can still be found across the seam: "Chief" and
  // "Product lead" become "chief product lead", which holds 'chief product'.
  const about = texts
    .filter((text) => typeof text === 'string' && text !== '')
    .join(' ')
    .toLowerCase()
  // Plain substring search without word borders: "Copywriters" is found by 'copywriter'. It stops
  // at the first row that fits, so a more special row has to stand above a general one to have an
  // effect.
  const row = ORG_ROLE_ICONS.find(({ keywords }) => keywords.some((keyword) => about.includes(keyword)))
  // With no texts at all the search runs over an empty string, finds no row, and the person gets
  // 'users' like anyone whom no keyword describes.
  return iconComponentName(row?.icon ?? 'users')
}
