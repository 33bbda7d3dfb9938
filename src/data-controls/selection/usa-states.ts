export interface State {
  readonly code: string;
  readonly description: string;
}

/** States, territories, freely associated states and military codes, by name. */
export const usaStates = toStates(`
  AL Alabama|AK Alaska|AS American Samoa|AZ Arizona|AR Arkansas|AA Armed Forces America|AE Armed Forces Europe|
  AP Armed Forces Pacific|CA California|CO Colorado|CT Connecticut|DE Delaware|DC District Of Columbia|
  FM Federated States Of Micronesia|FL Florida|GA Georgia|GU Guam|HI Hawaii|ID Idaho|IL Illinois|IN Indiana|IA Iowa|
  KS Kansas|KY Kentucky|LA Louisiana|ME Maine|MH Marshall Islands|MD Maryland|MA Massachusetts|MI Michigan|
  MN Minnesota|MS Mississippi|MO Missouri|MT Montana|NE Nebraska|NV Nevada|NH New Hampshire|NJ New Jersey|
  NM New Mexico|NY New York|NC North Carolina|ND North Dakota|MP Northern Mariana Islands|OH Ohio|OK Oklahoma|
  OR Oregon|PW Palau|PA Pennsylvania|PR Puerto Rico|RI Rhode Island|SC South Carolina|SD South Dakota|TN Tennessee|
  TX Texas|UT Utah|VT Vermont|VI Virgin Islands|VA Virginia|WA Washington|WV West Virginia|WI Wisconsin|WY Wyoming`);

/** Canada's provinces and territories. */
export const provinces = toStates(`
  AB Alberta|BC British Columbia|MB Manitoba|NB New Brunswick|NL Newfoundland and Labrador|NT Northwest Territories|
  NS Nova Scotia|NU Nunavut|ON Ontario|PE Prince Edward Island|QC Quebec|SK Saskatchewan|YT Yukon`);

function toStates(lines: string): readonly State[] {
  return lines.split('|').map((line) => {
    const [code = '', ...words] = line.trim().split(' ');
    return { code, description: words.join(' ') };
  });
}
