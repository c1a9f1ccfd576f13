// Sites and systems that a company has in the cloud from the start, and jobs that wait near them.

const CUSTOMERS = [
  ['Maria', 'Alvarez'],
  ['Tom', 'Becker'],
  ['Aiko', 'Tanaka'],
  ['Sam', "O'Neil"],
  ['Lena', 'Fischer'],
  ['Omar', 'Haddad'],
  ['Grace', 'Kim'],
];
const STREETS = ['Lake Road', 'Oak Avenue', 'Mill Road', 'Hill Street', 'Pine Street'];
/**
 * Sites lie around this point, and the offset that site() adds grows with the index: site 0 sits
 * exactly here, while site 33 can be up to 0.132° of latitude and 0.165° of longitude away.
 */
const CENTRE = { latitude: 41.41, longitude: -81.69 };
const SITES = 34;

const address = ({ address, city, state, zip }) => ({ line1: address, line2: null, city, state, postal_code: zip });

function customer(index) {
  const [first_name, last_name] = CUSTOMERS[index % CUSTOMERS.length];
  const phone = `216555${String(1000 + index)}`;
  return { first_name, last_name, phone, email: `${last_name.toLowerCase().replace(/\W/g, '')}${index}@example.com` };
}

/**
 * Derived from the index alone, without chance. Index 5 gives 200 Lake Road and, as 5 % 6 is 5, a
 * bakery instead of a residence.
 */
function site(index, owner) {
  const location = {
    address: `${100 + index * 20} ${STREETS[index % 5]}`,
    city: 'Cleveland',
    state: 'OH',
    zip: '44131',
  };
  return {
    site_name: index % 6 === 5 ? `${owner.last_name} Bakery` : `${owner.last_name} Residence`,
    location,
    customer: owner,
    latitude: Number((CENTRE.latitude + Math.sin(index) * 0.004 * index).toFixed(5)),
    longitude: Number((CENTRE.longitude + Math.cos(index) * 0.005 * index).toFixed(5)),
  };
}

const customerRow = (record) => ({
  s_first_name: record.first_name,
  s_last_name: record.last_name,
  s_phone_number: record.phone,
  email: record.email,
  o_json: JSON.stringify(record),
});
/**
 * The address column has the postal shape with postal_code, while o_json keeps the record's own
 * location with zip.
 */
const siteRow = (record) => ({
  s_site_name: record.site_name,
  address: address(record.location),
  lat: record.latitude,
  lng: record.longitude,
  o_json: JSON.stringify(record),
});

/**
 * Callers pass site index plus unit, so the three systems of site 2 use 2, 3 and 4: Main System,
 * Upstairs, Main System. Model and tonnage rise together, from C24 with "2" to C60 with "5".
 */
function system(index, { latitude, longitude }) {
  const record = {
    name: index % 2 ? 'Upstairs' : 'Main System',
    condenser_make: ['Halvex', 'Devado', 'Nerava'][index % 3],
    condenser_model: `C${24 + (index % 4) * 12}`,
    condenser_serial: `S${70210 + index}`,
    system_type: 'Split',
    tonnage_nominal: String(2 + (index % 4)),
    refrigerant: { name: 'R410A', hex: '#d68ca1' },
    targets: { superheat: 10, subcooling: 10 },
    latitude,
    longitude,
  };
  return {
    s_equipment_name: record.name,
    s_condenser_make: record.condenser_make,
    s_condenser_model: record.condenser_model,
    s_condenser_serial: record.condenser_serial,
    lat: latitude,
    lng: longitude,
    o_json: JSON.stringify(record),
  };
}

/** Ids from `first` on. */
export function startingSites(company_id, first) {
  const rows = { customers: [], sites: [], equipment: [] };
  // The id and company_id come after the spread, so they win over fields of the same name in the
  // row.
  const own = (id, row) => ({ ...row, id, company_id });
  for (let index = 0; index < SITES; index++) {
    // Ten ids are set aside for a site: the customer takes id, the site id + 1 and up to three
    // systems id + 2 to id + 4. More than eight systems would run into the next customer's id.
    const id = first + index * 10;
    const owner = customer(index);
    const record = site(index, { ...owner, cloud_id: id });
    rows.customers.push(own(id, customerRow(owner)));
    rows.sites.push(own(id + 1, { ...siteRow(record), zv_customer_id: id }));
    // The last site has no system yet.
    for (let unit = 0; unit < (index === SITES - 1 ? 0 : 1 + (index % 3)); unit++)
      rows.equipment.push(own(id + 2 + unit, { ...system(index + unit, record), zv_site_id: id + 1 }));
  }
  return rows;
}

const WORK = ['No cooling upstairs', 'Spring tune-up', 'Noisy outdoor unit', 'Water at the air handler'];

export function startingJobs(company_id, first) {
  // Jobs take indexes 2 to 5, so they stand at the same addresses as those starting sites: the
  // first is Tanaka's at 140 Mill Road, the last Haddad's bakery. Their ids are consecutive,
  // unlike the steps of ten above.
  return WORK.map((s_desc, index) => {
    const owner = customer(index + 2);
    const record = site(index + 2, owner);
    return {
      id: first + index,
      company_id,
      s_desc,
      s_notes: 'Call before you come.',
      s_job_number: `J-${4400 + index}`,
      lat: record.latitude,
      lng: record.longitude,
      customer: { ...customerRow(owner), billing_address: address(record.location) },
      site: {
        ...siteRow(record),
        address: { ...address(record.location), lat: record.latitude, lng: record.longitude },
        service_titan_location_id: 8100 + index,
      },
    };
  });
}
