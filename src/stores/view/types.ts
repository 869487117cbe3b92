/** What is open, chosen and preferred in a page. */
export interface ViewState {
  language: string
}

export interface ViewMutations {
  showLoader(): void
  hideLoader(): void
  setLoaderText(text: string): void
  saveState(): void
}

export interface ViewActions {
  northUp(): Promise<void>
}
