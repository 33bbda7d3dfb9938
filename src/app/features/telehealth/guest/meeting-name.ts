/** All signs but those that the meeting's vendor takes in a name. */
const foreignSigns = /[^-\w&@+=,(){}[\]/«».:|'"# À-ÿ]/gu;

/** What a letter or apostrophe becomes that has no plain form in Unicode. */
const likenesses: Readonly<Record<string, string>> = { đ: 'd', Đ: 'D', ł: 'l', Ł: 'L', ı: 'i', '‘': "'", '’': "'" };

/** A guest's name in signs that every meeting takes, and no longer than before: "Nguyễn" becomes "Nguyen". */
export function toMeetingName(name: string): string {
  return name
    .normalize()
    .replace(foreignSigns, (sign) => likenesses[sign] ?? sign.normalize('NFKD').charAt(0))
    .replace(foreignSigns, '_');
}
