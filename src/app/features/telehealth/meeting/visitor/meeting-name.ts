/** All characters except those that the meeting's vendor accepts in a name. */
const foreignSigns = /[^-\w&@+=,(){}[\]/«».:|'"# À-ÿ]/gu;

/** What letters and apostrophes without a plain form in Unicode become. */
const plainLetters: Readonly<Record<string, string>> = { đ: 'd', Đ: 'D', ł: 'l', Ł: 'L', ı: 'i', '‘': "'", '’': "'" };

/** A guest's name in characters that every meeting accepts, and no longer than before: "Nguyễn" becomes "Nguyen". */
export function toMeetingName(name: string): string {
  return name
    .normalize()
    .replace(foreignSigns, (sign) => plainLetters[sign] ?? sign.normalize('NFKD').charAt(0))
    .replace(foreignSigns, '_');
}
