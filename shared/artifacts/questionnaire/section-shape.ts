// The form in which every questionnaire is read.

export interface SectionItem {
  readonly name: string
  readonly children?: readonly SectionItem[]
}

export interface QuestionnaireSection {
  readonly title: string
  readonly intro: string
  readonly items: readonly SectionItem[]
  readonly outro: string
  /** What else stands in it, as it was written. No form shows it. */
  readonly tables?: readonly string[]
  readonly codeBlocks?: readonly { readonly language: string; readonly code: string }[]
  readonly jsonBlocks?: readonly unknown[]
}

export interface QuestionnaireSections {
  readonly intro?: string
  readonly sections: readonly QuestionnaireSection[]
  readonly outro?: string
}
