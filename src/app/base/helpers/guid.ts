/** Stands for "none", and in a visit's chat for "everyone". */
export const emptyGuid = '00000000-0000-0000-0000-000000000000';

export function isEmptyGuid(value: string | null | undefined): boolean {
  return !value || value === emptyGuid;
}
