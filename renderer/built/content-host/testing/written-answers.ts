// Answers as models write them: in several languages, with fields under other names than the readers' own, and with
// small mistakes in their JSON.

interface WrittenAnswer {
  /**
   * Tells in words what is unusual about the answer, such as one backslash in a formula, or a
   * delimiter too few in a table. It is no part of the answer, so its words needn't turn up in
   * seen. The type doesn't ask for unique names: they are all different now, and a new entry
   * should keep to that, since the name is what tells two entries of the same kind apart, such as
   * the two recipes that break off.
   */
  readonly name: string
  /**
   * The whole message and not only its block. It may have prose before the fence, as the first
   * quiz does, six fences in a row, or none, as with the pipe tables and the artifact element.
   * Faulty JSON has to be typed out as text, because JSON.stringify would never write a last comma
   * or a raw line break within a string. Where single backslashes matter, String.raw keeps them:
   * in a plain template the start of \frac would turn into a form feed, and \( would lose its
   * backslash before any reader saw it.
   */
  readonly answer: string
  /** What a person must be able to read without pressing anything. */
  readonly seen: readonly string[]
  /** What stands there only when something was misread. */
  readonly unseen?: readonly string[]
}

/**
 * Puts the text between an opening line that carries the language and a closing line. The
 * flashcards entry, with two lines of text, comes out as four. Trimming takes white space from
 * both ends only, so a line break at the end of a template leaves no blank line before the closing
 * fence, while indents and breaks inside stay as written. Nothing is escaped: a text with a line
 * of three backticks would end its own block early. The fence is always closed, which is why the
 * soup recipe that breaks off is written by hand.
 */
const fence = (language: string, text: string) => `\`\`\`${language}\n${text.trim()}\n\`\`\``
/**
 * For answers whose difficulty lies in their fields, not in their syntax. The language is always
 * json, so the kind must stand in __kind; entries that name the kind as the fence's language leave
 * that field out. As a callback of map it ignores the index. The indent counts too: Ribollita is
 * cut by 30 characters. The closing fence, the brackets and the last step with their breaks and
 * indents make up 27, the comma and the quote before them 2, and the full stop 1, so the text ends
 * in an open string after "Soak the beans".
 */
const json = (value: object) => fence('json', JSON.stringify(value, null, 2))

/**
 * Stands on both sides. The two recipes that break off must show it, since a reader has to know
 * that something is lacking. The German quiz, the Japanese quiz and the math problem must not,
 * because a last comma, a raw line break or a single backslash is a small mistake in an answer
 * that is all there. The wording has to match what the page says: if it changed only there, the
 * three unseen entries would go on passing without proving anything, and just the two seen ones
 * would notice.
 */
const INCOMPLETE = 'This response is incomplete'
/**
 * What JavaScript makes of a plain object that is put into a text. Both comparisons that forbid it
 * have records as their items, such as { name: 'Avela' }, so a reader that prints the item and not
 * its name would show this in a heading. The wording comes from the language and not from the
 * page, so it needs no upkeep when the page's texts change. Other answers with nested records
 * don't check for it: there, a misread record is noticed only when one of the seen texts is
 * lacking.
 */
const OBJECT = '[object Object]'

/**
 * The seen texts are what the page makes of an answer, not quotes from it. The time 00:01:30.500
 * is expected as 1:30, quantity 250 with unit g as 250 g, and a 4 on a scale of 10 as 4/10. The
 * Portuguese plan expects 1/3 events: one milestone that is done, one goal, and the phase that
 * lists nothing, which counts as one itself. What appears only after a choice is left out, as with
 * "Is there a train?" in the decision tree. Two entries expect just "Show source", as no reader
 * should claim them.
 */
export const WRITTEN_ANSWERS: readonly WrittenAnswer[] = [
  {
    name: 'a German quiz with a last comma and the answer as a place',
    answer: `Gern, hier ist dein Quiz.\n\n${fence(
      'json',
      `{
  "__kind": "quiz_set",
  "title": "Hauptstädte",
  "questions": [
    {"question": "Wie heißt die Hauptstadt von Australien?", "options": ["Sydney", "Canberra", "Perth"], "correctAnswer": 1,},
  ],
}`,
    )}`,
    seen: ['Hauptstädte', 'Wie heißt die Hauptstadt von Australien?', 'Sydney', 'Canberra', 'Perth'],
    unseen: [INCOMPLETE, 'The answer is not given'],
  },
  {
    name: 'a quiz with a formula that has one backslash',
    answer: fence(
      'quiz',
      String.raw`{"title": "Halves", "questions": [{"question": "What is \(\frac{1}{2} + \frac{1}{4}\)?", "choices": ["one half", "three quarters"], "answer": "three quarters"}]}`,
    ),
    seen: ['Halves', 'What is', 'one half', 'three quarters'],
    unseen: ['The answer is not given', 'could not be read'],
  },
  {
    name: 'a Japanese quiz with a line break within a text',
    answer: fence(
      'json',
      `{"__kind": "quiz_set", "title": "日本の地理", "questions": [{"question": "次のうち、
日本で一番高い山は？", "options": [{"id": "a", "text": "富士山"}, {"id": "b", "text": "北岳"}], "correct_answer": "a"}]}`,
    ),
    seen: ['日本の地理', '日本で一番高い山は', '富士山', '北岳'],
    unseen: [INCOMPLETE, 'The answer is not given'],
  },
  {
    name: 'Spanish cards with terms and definitions',
    answer: json({
      __kind: 'flashcard_set',
      title: 'Verbos',
      cards: [
        { id: 'c1', term: 'correr', definition: 'to run', example: 'Corro cada mañana.' },
        { id: 'c2', question: 'beber', answer: 'to drink' },
      ],
    }),
    seen: ['Verbos', '2 flashcards', 'correr', 'beber'],
  },
  {
    name: 'cards that nobody can read as cards',
    answer: fence('flashcards', 'Front: Ebb\nBack: The tide goes out'),
    seen: ['Show source'],
    unseen: ['0 flashcards'],
  },
  {
    name: 'a German comparison with yes, no and prices',
    answer: json({
      __kind: 'comparison_set',
      title: 'Welches E-Auto?',
      items: [{ name: 'Avela' }, { name: 'Brunno' }],
      criteria: [
        { name: 'Preis', type: 'cost', values: ['1.299,00 €', '999,00 €'] },
        { name: 'Laden zu Hause', type: 'boolean', values: ['ja', 'nein'] },
        { name: 'Schnittstelle', type: 'boolean', values: ['Eingeschränkt', 'Voll'] },
      ],
    }),
    seen: ['Welches E-Auto?', 'Avela', 'Brunno', '1.299,00 €', '999,00 €', 'Eingeschränkt', 'Voll'],
    unseen: [OBJECT],
  },
  {
    name: 'a comparison whose values stand with its items',
    answer: fence(
      'comparison_table',
      JSON.stringify({
        title: 'Hosting',
        items: [
          { name: 'Small', price: '$5', support: 'Mail only' },
          { name: 'Large', price: '$20', support: 'By phone' },
        ],
      }),
    ),
    seen: ['Hosting', 'Small', 'Large', 'Mail only', 'By phone'],
    unseen: [OBJECT],
  },
  {
    name: 'a French recipe in quantities and units',
    answer: json({
      __kind: 'cooking_recipe',
      title: 'Crêpes',
      servings: 4,
      prep_time: '10 min',
      ingredients: [
        { quantity: 250, unit: 'g', name: 'farine' },
        { quantity: '1/2', unit: 'l', name: 'lait', note: 'entier' },
      ],
      steps: [{ text: 'Mélanger la farine et le lait.' }, { step: 2, instruction: 'Laisser reposer une heure.' }],
      notes: ['Meilleures le lendemain.', 'Sans sucre.'],
      wine: 'Cidre brut',
    }),
    seen: [
      ...['Crêpes', '4', '10 min', '250 g', 'farine', '1/2 l', 'lait', 'entier', 'Mélanger la farine et le lait.'],
      ...['Laisser reposer une heure.', 'Meilleures le lendemain.', 'Sans sucre.', 'Cidre brut'],
    ],
  },
  {
    name: 'a German recipe in groups',
    answer: fence(
      'cooking_recipe',
      `{
  "title": "Pizza",
  "portionen": 2,
  "ingredients": [
    {"group": "Teig", "items": ["400 g Mehl", "250 ml Wasser"]},
    {"section": "Belag", "ingredients": [{"amount": "125 g", "ingredient": "Mozzarella"}]}
  ],
  "instructions": ["Teig kneten.", "Belegen und backen."]
}`,
    ),
    seen: ['Pizza', 'Teig', '400 g', 'Mehl', '250 ml', 'Wasser', 'Belag', '125 g', 'Mozzarella', 'Belegen und backen.'],
  },
  {
    name: 'a plan whose phases have titles and tasks',
    answer: json({
      __kind: 'progress_tracker',
      title: 'Umzug',
      phases: [
        { title: 'Vorbereiten', tasks: ['Kartons kaufen', { title: 'Strom ummelden', done: true }] },
        { phase: 'Umziehen', goals: 'Alles an einem Tag', steps: [{ task: 'Transporter holen', owner: 'Jonas' }] },
      ],
    }),
    seen: [...['Umzug', 'Vorbereiten', '1/2', 'Umziehen', 'Alles an einem Tag', '0/1']],
  },
  {
    name: 'a packing list in many hands',
    answer: fence(
      'tasks',
      `## Clothes
For four days in the hills.
- [X] Boots
1. [ ] Rain coat
- [] Socks
- Hat
  - [ ] Gloves, too

Ask Mara for the tent.`,
    ),
    seen: [
      'Clothes',
      'For four days in the hills.',
      'Boots',
      'Rain coat',
      'Socks',
      'Hat',
      'Gloves, too',
      'Ask Mara for',
    ],
  },
  {
    name: 'a transcript with bold times',
    answer: fence(
      'transcript',
      `# Stand-up
**[00:07] Tom:** Good morning.
[00:01:30.500] Ann: Shall we begin?
(00:02:10) Tom: We shall.`,
    ),
    seen: ['Good morning.', '0:07', 'Tom', 'Shall we begin?', '1:30', 'Ann', 'We shall.', '2:10'],
  },
  {
    name: 'captions as a transcript',
    answer: fence(
      'transcript',
      `1
00:00:01,000 --> 00:00:04,500
Der Zug fährt ab.

2
00:01:05,200 --> 00:01:08,000
Bitte zurückbleiben.`,
    ),
    seen: ['Der Zug fährt ab.', '0:01', 'Bitte zurückbleiben.', '1:05'],
    unseen: ['-->'],
  },
  {
    name: 'a chart with labels and datasets in its data',
    answer: fence(
      'chart',
      JSON.stringify({
        type: 'bar',
        title: 'Regen in Porto',
        data: { labels: ['Jan', 'Feb'], datasets: [{ label: 'mm', data: ['147', '110,5'] }] },
        options: { scales: { y: { beginAtZero: true } } },
      }),
    ),
    seen: ['Regen in Porto', 'Jan', 'Feb'],
    unseen: ['Chart `data`', 'needs'],
  },
  {
    name: 'a pie of percents as texts',
    answer: fence(
      'chart',
      JSON.stringify({
        type: 'pie',
        title: 'Energy',
        data: [
          { label: 'Wind', value: '38 %' },
          { label: 'Sun', value: '17%' },
        ],
      }),
    ),
    seen: ['Energy', 'Wind', 'Sun', '38', '17'],
  },
  {
    name: 'key figures with units',
    answer: fence(
      'stats',
      `{"title": "Quartal", "stats": [{"label": "Wachstum", "value": 2.4, "unit": "%"}, {"title": "Umsatz", "number": "1,2", "suffix": " Mio. €"},]}`,
    ),
    seen: ['Quartal', 'Wachstum', '2.4', '%', 'Umsatz', '1,2', 'Mio. €'],
  },
  {
    name: 'a decision with three ways out',
    answer: json({
      __kind: 'decision_tree',
      title: 'How shall we travel?',
      root: {
        question: 'How far is it?',
        options: [
          { label: 'Under 5 km', next: { action: 'Take the bicycle' } },
          { label: '5 to 300 km', next: { question: 'Is there a train?', yes: 'Take it', no: 'Take the bus' } },
          { label: 'Further', outcome: 'Think again' },
        ],
      },
    }),
    seen: ['How shall we travel?', 'How far is it?', 'Under 5 km', '5 to 300 km', 'Further'],
  },
  {
    name: 'a Spanish decision tree in a list of nodes',
    answer: fence(
      'decision_tree',
      JSON.stringify({
        title: '¿Reparar o comprar?',
        root: { text: '¿Funciona la pantalla?', sí: 'Reparar', no: 'Comprar otro' },
      }),
    ),
    seen: ['¿Reparar o comprar?', '¿Funciona la pantalla?'],
  },
  {
    name: 'a questionnaire with types by other names',
    answer: json({
      __kind: 'questionnaire',
      title: 'Ihre Meinung',
      questions: [
        { id: 'q1', question: 'Wie oft kochen Sie?', type: 'single_choice', options: ['Täglich', 'Selten'] },
        {
          id: 'q2',
          text: 'Was mögen Sie?',
          type: 'multi_select',
          options: [
            { value: 'fish', label: 'Fisch' },
            { value: 'veg', label: 'Gemüse' },
          ],
        },
        { id: 'q3', question: 'Wie zufrieden sind Sie?', type: 'rating', min: 1, max: 7 },
      ],
    }),
    seen: [
      ...['Ihre Meinung', 'Wie oft kochen Sie?', 'Täglich', 'Selten', 'Was mögen Sie?', 'Fisch', 'Gemüse'],
      ...['Wie zufrieden sind Sie?', '7'],
    ],
  },
  {
    name: 'a questionnaire as markdown',
    answer: fence(
      'questionnaire',
      `# Workshop
## Q1: How was it?
Type: Slider (1-7)
## Q2: Will you come again?
Type: Single choice
- **Surely**
- Perhaps`,
    ),
    seen: ['Workshop', 'How was it?', '7', 'Will you come again?', 'Surely', 'Perhaps'],
    unseen: ['100', '**'],
  },
  {
    name: 'a map whose coordinates are records',
    answer: fence(
      'map',
      JSON.stringify({
        title: 'Lisboa',
        places: [
          { name: 'Torre de Belém', coordinates: { lat: 38.6916, lng: -9.216 } },
          { title: 'Castelo', location: { latitude: '38.7139', longitude: '-9.1335' }, note: 'Fecha às 18h' },
        ],
      }),
    ),
    seen: ['Lisboa', '2 places'],
  },
  {
    name: 'a math problem with single backslashes and a last comma',
    answer: fence(
      'json',
      String.raw`{
  "__kind": "math_problem",
  "title": "A quadratic",
  "problem_statement": "Solve \(x^2 - \frac{1}{4} = 0\).",
  "solutions": [
    {"task": "Isolate the square", "steps": [{"title": "Move the quarter", "equation": "x^2 = \frac{1}{4}",}], "solutionAnswer": "\pm \frac{1}{2}"},
  ],
}`,
    ),
    seen: ['A quadratic', 'Solve'],
    unseen: [INCOMPLETE, 'problem_statement', 'could not be read'],
  },
  {
    name: 'a troubleshooting guide with bold words',
    answer: json({
      __kind: 'troubleshooting_guide',
      title: 'No sound',
      issues: [
        {
          problem: 'The speaker is **silent**',
          causes: ['The cable is *loose*'],
          solutions: [{ title: 'Check the **cable**', steps: ['Push it in'] }],
          affects: 'All models',
        },
      ],
    }),
    seen: ['No sound', 'The speaker is silent', 'The cable is loose', 'Check the cable', 'All models'],
    unseen: ['**'],
  },
  {
    name: 'resources by other names',
    answer: json({
      __kind: 'resource_collection',
      title: 'Learn to sail',
      categories: [
        {
          category: 'Books',
          items: [{ name: 'The **Old** Mole', link: 'https://books.example/mole', author: 'R. Hale', level: 'easy' }],
        },
      ],
    }),
    seen: ['Learn to sail', 'Books', 'The Old Mole', 'R. Hale', 'easy'],
    unseen: ['**'],
  },
  {
    name: 'an Arabic timeline',
    answer: json({
      __kind: 'timeline',
      title: 'تاريخ الميناء',
      events: [
        { year: 1869, event: 'افتتاح القناة', details: 'بحضور ضيوف كثيرين', location: 'السويس' },
        { year: 1956, event: 'التأميم' },
      ],
    }),
    seen: ['تاريخ الميناء', '1869', 'افتتاح القناة', 'بحضور ضيوف كثيرين', 'السويس', 'التأميم'],
  },
  {
    name: 'a German pitch with a layout of its own for each slide',
    answer: json({
      __kind: 'presentation_deck',
      title: 'Solar für alle',
      slides: [{ title: 'Das Problem', content: 'Strom ist teuer.\n\nUnd wird teurer.' }],
    }),
    seen: ['Das Problem', 'Strom ist teuer.', 'Und wird teurer.'],
  },
  {
    name: 'a slide with two sides',
    answer: json({
      __kind: 'presentation_deck',
      title: 'Before and after',
      slides: [
        {
          title: 'What changes',
          layout: 'two-column',
          left: { heading: 'Today', points: ['Paper'] },
          right: ['Screens', 'No queue'],
        },
      ],
    }),
    seen: ['What changes', 'Today', 'Paper', 'Screens', 'No queue'],
  },
  {
    name: 'a slide with a table and figures',
    answer: json({
      __kind: 'presentation_deck',
      title: 'Numbers',
      slides: [
        {
          title: 'Our year',
          stats: [{ number: '40 %', text: 'more orders' }],
          table: { headers: ['Quarter', 'Sales'], rows: [['Q1', '1.204']] },
        },
      ],
    }),
    seen: ['Our year', '40 %', 'more orders', 'Quarter', 'Sales', 'Q1', '1.204'],
  },
  {
    name: 'comma-separated values',
    answer: `Die Liste:\n\n${fence('csv', 'Stadt;Einwohner\nKöln;1.084.831\nBonn;335.789')}`,
    seen: ['Stadt', 'Einwohner', 'Köln', '1.084.831', 'Bonn', '335.789'],
    unseen: ['Stadt;Einwohner'],
  },
  {
    name: 'a recipe that breaks off',
    answer:
      '```json\n{"__kind": "cooking_recipe", "title": "Soup", "ingredients": ["1 l water", "2 leeks"], "instructions": ["Bo',
    seen: [INCOMPLETE, 'Soup', 'water', 'leeks'],
  },
  {
    name: 'a recipe of records that breaks off',
    answer: `${json({
      __kind: 'cooking_recipe',
      title: 'Ribollita',
      ingredients: [{ quantity: 300, unit: 'g', name: 'beans' }],
      steps: ['Soak the beans.', 'Boil them.'],
    }).slice(0, -30)}`,
    seen: [INCOMPLETE, 'Ribollita', '300 g', 'beans', 'Soak the beans'],
  },
  {
    name: 'a task list of texts and records',
    answer: json({
      __kind: 'task_list',
      title: 'Open the shop',
      tasks: ['Switch on the lights', { task: 'Count the till', done: true, by: 'Mara' }],
    }),
    seen: ['Open the shop', 'Switch on the lights', 'Count the till', 'By: Mara'],
  },
  {
    name: 'a research report with findings of its own shape',
    answer: json({
      __kind: 'research_report',
      title: 'Ferries',
      findings: [{ finding: 'They run late', evidence: 'Seen in 2025' }],
      conclusion: 'Go by train.',
    }),
    seen: ['Ferries', 'They run late', 'Seen in 2025', 'Go by train.'],
  },
  {
    name: 'a questionnaire in sections',
    answer: fence(
      'questionnaire',
      JSON.stringify({
        title: 'Your visit',
        sections: [
          { title: 'About you', questions: [{ label: 'Your name', type: 'text' }] },
          { title: 'The shop', questions: [{ label: 'What did you like?', type: 'checkboxes', options: ['Bread'] }] },
        ],
      }),
    ),
    seen: ['Your visit', 'About you', 'Your name', 'The shop', 'What did you like?', 'Bread'],
    unseen: ['"label"'],
  },
  {
    name: 'a table with a delimiter too few and a cell too many',
    answer: '| Standard | Speed | Range |\n|---|---|\n| Wi-Fi 6 | 9.6 Gbps | 30 m | indoors |\n| Wi-Fi 7 | 46 Gbps',
    seen: ['Standard', 'Speed', 'Range', 'Wi-Fi 6', '9.6 Gbps', '30 m', 'indoors', '46 Gbps'],
    unseen: ['|'],
  },
  {
    name: 'a German comparison that is written as a table',
    answer: fence(
      'comparison_table',
      JSON.stringify({
        title: 'Tarife',
        columns: ['Tarif', 'Preis', 'Roaming'],
        rows: [
          ['Basis', '7,99 €', 'ja'],
          ['Max', '39,99 €', 'nur Schweiz'],
        ],
      }),
    ),
    seen: ['Tarife', '2 items', '2 criteria', 'Basis', '7,99 €', 'Max', 'nur Schweiz'],
  },
  {
    name: 'a table in JSON',
    answer: fence('table', '{"headers": ["Name", "Score"], "rows": [["Ann", 97.5], ["Cem", null]]}'),
    seen: ['Name', 'Score', 'Ann', '97.5', 'Cem'],
    unseen: ['"headers"', 'could not be'],
  },
  {
    name: 'a report with key findings',
    answer: json({
      __kind: 'research_report',
      title: 'Working from home',
      key_findings: [{ finding: 'Meetings got shorter', evidence: '20 %' }],
      recommendations: ['Two days in the office'],
    }),
    seen: [
      'Working from home',
      'Findings',
      'Meetings got shorter',
      '20 %',
      'Recommendations',
      'Two days in the office',
    ],
    unseen: ['"finding"'],
  },
  {
    name: 'a chart whose series stand beside their names',
    answer: fence(
      'chart',
      JSON.stringify({
        type: 'line',
        title: 'Income',
        labels: ['Q1', 'Q2'],
        series: [
          { name: 'Shop', data: [120.5, 134] },
          { name: 'Market', data: [98, null] },
        ],
        yLabel: 'Thousand euros',
      }),
    ),
    seen: ['Income', 'Q1', 'Q2', 'Shop', 'Market', 'Thousand euros'],
    unseen: ['Chart `data`'],
  },
  {
    name: 'slides with notes for their speaker',
    answer: json({
      __kind: 'presentation_deck',
      title: 'Review',
      slides: [
        {
          title: 'For and against',
          left_title: 'For',
          left_content: ['Fast'],
          right_title: 'Against',
          right_content: ['Dear'],
          speaker_notes: 'Thank the team.',
        },
      ],
    }),
    seen: ['For and against', 'Fast', 'Against', 'Dear', 'Thank the team.'],
  },
  {
    name: 'a Portuguese plan with a phase of goals, and one that lists nothing',
    answer: json({
      __kind: 'timeline',
      title: 'Mudança',
      phases: [
        { name: 'Preparação', milestones: [{ title: 'Avisar os clientes', status: 'done', owner: 'Inês' }] },
        { name: 'Depois', goals: ['Festa'] },
        { name: 'Descanso', duration: '2 semanas' },
      ],
    }),
    seen: ['Mudança', '1/3 events', 'Preparação', 'Avisar os clientes', 'Owner: Inês', 'Depois', 'Descanso'],
  },
  {
    name: 'a quiz with a list for each type of question, and lettered choices',
    answer: fence(
      'quiz',
      JSON.stringify({
        quiz_title: 'Photosynthesis',
        level: 'Grade 8',
        multiple_choice: [{ question: 'Where is it?', options: ['A) Stroma', 'B) Thylakoid'], correct_answer: 'B' }],
        true_false: [{ question: 'It needs light.', correct_answer: true }],
      }),
    ),
    seen: ['Photosynthesis', '2 questions', 'Grade 8', 'Where is it?', 'Stroma', 'Thylakoid'],
    unseen: ['A) Stroma', 'could not be read'],
  },
  {
    name: 'a comparison with prices, a scale and a recommendation',
    answer: json({
      __kind: 'comparison_set',
      title: 'Laptops',
      items: ['Orchid 13', 'Slate 14'],
      criteria: [
        { name: 'Price', type: 'cost', values: ['$1,099', 'from $1,999.50'] },
        { name: 'Battery', type: 'rating', scale: 10, values: [4, 5] },
      ],
      recommendation: 'Take the Orchid 13.',
    }),
    seen: ['$1,099', 'from $1,999.50', '4/10', '5/10', 'Recommendation: Take the Orchid 13.'],
  },
  {
    name: 'a map of places under the name of another map',
    answer: json({ __kind: 'visual_map', title: 'Tel Aviv', locations: [{ name: 'Jaffa', time: '16:30' }] }),
    seen: ['Show source'],
  },
  {
    name: 'figures under the names of their types',
    answer: [
      { __kind: 'map', title: 'اصفهان', places: [{ name: 'نقش جهان', latitude: 32.6573, longitude: 51.6775 }] },
      { __kind: 'diagram', nodes: [{ id: 'a', label: 'Packed' }], edges: [] },
      { __kind: 'chart', type: 'bar', title: 'Orders', data: [{ month: 'May', orders: 12 }] },
      { __kind: 'stats', stats: [{ label: 'Returns', value: '2 %' }] },
      { __kind: 'table', columns: ['Item', 'Left'], rows: [['Lamp', 3]] },
      { __kind: 'quiz', questions: [{ question: 'Open on Sunday?', options: ['Yes', 'No'], answer: 'No' }] },
    ]
      .map(json)
      .join('\n\n'),
    seen: ['اصفهان', '1 place', 'Packed', 'Orders', 'May', 'Returns', '2 %', 'Left', 'Lamp', 'Open on Sunday?'],
    unseen: ['__kind', '"title"'],
  },
  {
    name: 'a German letter whose note stands below a table',
    answer:
      'Eine E-Mail genügt nicht.[^1]\n\n| Monat | Miete |\n|---|---|\n| Januar | 850 € |\n\n[^1]: Das Gesetz verlangt die Schriftform.',
    seen: ['Eine E-Mail genügt nicht.', '850 €', 'Das Gesetz verlangt die Schriftform.'],
  },
  {
    name: 'elements that name their types as files do',
    answer: '<artifact type="text/markdown" title="Uitnodiging">\nKom **zaterdag**!\n</artifact>',
    seen: ['Uitnodiging', 'Kom zaterdag!'],
    unseen: ['**', 'text/markdown'],
  },
  {
    name: 'a Spanish form with names for the ends of a scale',
    answer: json({
      __kind: 'questionnaire',
      title: 'Tu viaje',
      submitLabel: 'Enviar',
      questions: [
        { type: 'scale', question: '¿Te gusta caminar?', min: 1, max: 5, minLabel: 'Nada', maxLabel: 'Mucho' },
      ],
    }),
    seen: ['Tu viaje', '¿Te gusta caminar?', '1: Nada', '5: Mucho'],
    unseen: ['Submit label', 'Min label'],
  },
  {
    name: 'Chinese functions with bars, in a table',
    answer: '| 函数 | 定义域 |\n|---|---|\n| $|x|$ | 全体实数 |\n| $x^2$ | 全体 |',
    seen: ['函数', '定义域', '全体实数'],
    unseen: ['$', '—'],
  },
]
