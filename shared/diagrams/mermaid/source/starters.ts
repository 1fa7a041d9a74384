/** A small whole diagram of each type, for whoever begins a new one. */
export const STARTERS = {
  flowchart: `flowchart TD
  A[Start] --> B{Decision}
  B -->|Yes| C[Do the thing]
  B -->|No| D[Do something else]
  C --> E[Done]
  D --> E`,
  mindmap: `mindmap
  root((Main Idea))
    Topic One
      Detail A
      Detail B
    Topic Two
      Detail C`,
  sequence: `sequenceDiagram
  participant U as User
  participant S as System
  U->>S: Request
  S-->>U: Response`,
  pie: `pie title Breakdown
  "Category A" : 45
  "Category B" : 30
  "Category C" : 25`,
  timeline: `timeline
  title Project Timeline
  2024 : Kickoff
  2025 : Launch : Growth
  2026 : Expansion`,
  state: `stateDiagram-v2
  [*] --> Idle
  Idle --> Running : start
  Running --> Idle : stop
  Running --> [*] : finish`,
  er: `erDiagram
  CUSTOMER ||--o{ ORDER : places
  ORDER ||--|{ LINE_ITEM : contains`,
  gantt: `gantt
  title Plan
  dateFormat YYYY-MM-DD
  section Phase 1
    Research : a1, 2026-06-01, 7d
    Build : after a1, 14d`,
  journey: `journey
  title My Day
  section Morning
    Wake up: 5: Me
    Coffee: 5: Me
  section Work
    Meetings: 2: Me, Team`,
  class: `classDiagram
  class Animal {
    +String name
    +makeSound()
  }
  Animal <|-- Dog`,
  quadrant: `quadrantChart
  title Reach vs Effort
  x-axis Low Effort --> High Effort
  y-axis Low Reach --> High Reach
  Item A: [0.3, 0.8]
  Item B: [0.7, 0.4]`,
  git: `gitGraph
  commit
  branch develop
  commit
  checkout main
  merge develop`,
  c4: `C4Context
  title System Context
  Person(user, "User")
  System(app, "Application")
  Rel(user, app, "Uses")`,
  sankey: `sankey-beta
Source,Target,10
Source,Other,5`,
  xychart: `xychart-beta
  title "Revenue"
  x-axis [Q1, Q2, Q3, Q4]
  y-axis "USD" 0 --> 100
  bar [20, 45, 60, 80]`,
  block: `block-beta
  columns 3
  a b c`,
  packet: `packet-beta
  0-15: "Source Port"
  16-31: "Destination Port"`,
  kanban: `kanban
  Todo
    t1[Task one]
  In Progress
    t2[Task two]
  Done
    t3[Task three]`,
  architecture: `architecture-beta
  group api(cloud)[API]
  service db(database)[Database] in api
  service server(server)[Server] in api
  db:L -- R:server`,
  radar: `radar-beta
  title Skills
  axis speed["Speed"], quality["Quality"], cost["Cost"]
  curve team["Team"]{4, 5, 3}`,
  requirement: `requirementDiagram
  requirement r1 {
    id: 1
    text: must be fast
  }
  element app {
    type: system
  }
  app - satisfies -> r1`,
  zenuml: `zenuml
  A.method() {
    B.call()
  }`,
  unknown: `flowchart TD
  A[Start] --> B[End]`,
} as const
