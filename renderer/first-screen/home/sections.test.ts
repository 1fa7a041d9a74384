import { homeApp } from '@quendal/bridges/testing'
import { expect, test } from 'vitest'
import { homeSections, tileTitle } from './sections'

test('apps are grouped into the fixed sections and their companies, the company used last first', () => {
  const apps = [
    homeApp('Idea', { suggestion: 'applet:1' }),
    homeApp('Member idea', { section: 'Suggested', companyMember: true }),
    homeApp('Team notes', { section: 'yours', companyMember: true, companyAbbreviation: 'NW', companyColor: 'teal' }),
    homeApp('Portal', { kind: 'portal', suggestion: 'portal:1', companyLogo: 'logo.png' }),
    homeApp('Workspace', { kind: 'workspace', section: 'yours' }),
    homeApp('Odd words', { kind: 'constructor', section: 'constructor', company: 'constructor' }),
    homeApp('Recipes', { section: ' Mine ' }),
    homeApp('Budget', { section: 'shared' }),
    homeApp('Garden', { section: 'yours', kind: 'toString' }),
    homeApp('Orders', { company: 'Alder' }),
    homeApp('Stray', { company: '' }),
  ]
  const sections = homeSections(apps, 'Northwind')

  expect(sections.map(({ title, apps }) => [title, ...apps.map(({ name }) => name)])).toEqual([
    ['My Apps', 'Recipes', 'Garden'],
    ['Shared with Me', 'Budget'],
    ['Northwind', 'Workspace', 'Portal', 'Team notes', 'Member idea'],
    ['Apps', 'Stray'],
    ['Alder', 'Orders'],
    ['constructor', 'Odd words'],
    ['Suggested', 'Idea'],
  ])
  expect(sections[2]).toMatchObject({ company: 'Northwind', logo: 'logo.png', abbreviation: 'NW', color: 'teal' })
  expect(homeSections([], null)).toEqual([])
})

test.for([
  [' northwind  WORKSPACE', 'workspace', 'Workspace'],
  ['portal', 'portal', 'Portal'],
  ['Head office', 'workspace', 'Head office'],
  ['Northwind Portal', 'workspace', 'Northwind Portal'],
  ['Northwind Workspace', 'constructor', 'Northwind Workspace'],
] as const)('"%s" of kind %s is titled "%s"', ([name, kind, title]) => {
  expect(tileTitle({ name, kind, company: 'Northwind' })).toBe(title)
})
