/** The id of the template that a text names: by its name, or by its id in digits. */
export const findTemplateId = (reference: string, idOf: (name: string) => number | undefined) =>
  Number(reference) || idOf(reference);
