import { shallowReactive } from 'vue'

/** A yes/no question over the dimmed page. */
export interface Question {
  title: string
  /** Its paragraphs. What stands between two `**` is set off. */
  text: string[]
  confirm: string
  cancel: string
  /** A yes loses something for good. */
  danger?: boolean
  /** Track points as they are, and as a yes would leave them. */
  trackPoints?: { before: number; after: number }
  /** Label of a box that keeps this question from being asked again. */
  dontAskAgain?: string
}

export interface Answer {
  confirmed: boolean
  dontAskAgain: boolean
}

/** Those that wait for an answer. The page shows the first. */
export const questions = shallowReactive<(Question & { answer: (answer: Answer) => void })[]>([])

/** Answers with a no what was asked about a roadbook that is open no more. */
export function withdrawQuestions(): void {
  for (const question of [...questions]) question.answer({ confirmed: false, dontAskAgain: false })
}

/** Ends with the user's answer, however long that takes. */
export function ask(question: Question): Promise<Answer> {
  return new Promise((resolve) => {
    const asked = {
      ...question,
      answer(answer: Answer) {
        const index = questions.indexOf(asked)
        if (index >= 0) questions.splice(index, 1)
        resolve(answer)
      },
    }
    questions.push(asked)
  })
}
