/** An account that has signed in on this device before. */
export interface LoginInformation {
  /** The practice's id. */
  clientId: number;
  userName: string;
  /** ISO 8601 */
  lastLogin: string;
  uid: string;
  practiceName: string;
}

/** Puts the latest sign-in first. Each user is listed once per practice. */
export function withLatestLogin(
  known: readonly LoginInformation[],
  { clientId, userName, practiceName }: Omit<LoginInformation, 'lastLogin' | 'uid'>,
): LoginInformation[] {
  const isSame = (entry: LoginInformation) => entry.clientId === clientId && entry.userName === userName;
  const uid = known.find(isSame)?.uid ?? crypto.randomUUID();
  const latest = { clientId, userName, lastLogin: new Date().toISOString(), uid, practiceName };
  return [latest, ...known.filter((entry) => !isSame(entry))];
}
