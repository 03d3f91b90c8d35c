import type { Flag, Value } from '../pos';
import type { Choice } from '../reference';

/** What the workshops' and car washes' orders are made of. Unknown fields travel back as they came. */

export interface WorkshopClient {
  /** Without one the order has no client. */
  id?: number | null;
  name?: string | null;
  identification?: string | null;
  whatsapp_number?: string | null;
  phone?: string | null;
  /** Null or missing means none; an empty text counts as an address. */
  email?: string | null;
  /** A full address in an order, a file name in a search. */
  photo_url?: string | null;
  is_exempt?: Flag | null;
}

export interface Vehicle {
  id: number;
  plaque: string | null;
  year: Value | null;
  brand_id: number | null;
  brand_name: string | null;
  model_id: number | null;
  model_name: string | null;
  style_id: number | null;
  style_name: string | null;
  /** A full address. */
  style_photo_url: string | null;
  vehicle_transmission?: Partial<Choice> | null;
  vehicle_fuel?: Partial<Choice> | null;
  chassis?: string | null;
  oil_type?: string | null;
  oil_filter?: string | null;
  code_color?: string | null;
  fleet?: string | null;
  insurance_policy_id?: number | null;
  insurance_policy_name?: string | null;
  insurance_contact_id?: number | null;
  insurance_contact_name?: string | null;
  name_insure?: string | null;
  policy?: string | null;
  notice_number?: string | null;
  is_deductible?: Flag | null;
  deductible?: Value | null;
  is_demerito?: Flag | null;
  demerito?: Value | null;
}

/** One object stands for an opened order: every screen changes it in place, and it is always posted whole. */
export interface RepairOrder {
  id: number;
  order_number: Value;
  company_id: number;
  is_carwash: Flag;
  status_id: Value;
  /** One of the `STEP_` values. */
  current_step: number;
  client: WorkshopClient;
  vehicle: Vehicle;
  kilometers?: Value | null;
  is_miles?: Flag | null;
  /** Percent. */
  fuel?: Value | null;
  temperature?: Value | null;
  /** 1: the order's papers show the parts. */
  is_assets_enable?: Flag | null;
  damages?: string | null;
  message?: string | null;
  client_signature_photo?: string | null;
  /** A file name or a full address. */
  straightening_painting_url?: string | null;
}

export interface RepairOrderListItem {
  id: number;
  order_number: Value;
  step_description: string | null;
  created_at: string | null;
  client_name: string | null;
  create_by_name: string | null;
  total_repair_price: Value | null;
  total_product_price: Value | null;
  vehicle: {
    plaque: string | null;
    brand_name: string | null;
    model_name: string | null;
    year: Value | null;
    /** A file name. */
    style_photo_url: string | null;
  } | null;
}

/** Body of a car; its picture is a file name. */
export interface VehicleStyle extends Choice {
  photo_url: string | null;
}

/** A part of the vehicle; on an order once it has an `order_asset_id`. */
export interface VehiclePart extends Choice {
  photo_url?: string | null;
  order_asset_id?: number;
  selected?: boolean;
  /** One of the `REVIEW_SERVICE_ITEM_` values. */
  status_id?: Value;
  quantity?: Value;
}

export interface OrderPart extends Choice {
  order_asset_id: number;
  status_id: Value;
  quantity: Value;
}

/** `id` 0 marks an empty place. */
export interface OrderPhoto {
  id: number;
  id_category?: number;
  name_category?: string;
  /** A full address. */
  photo_url: string | null;
  /** 1: the order's papers show it. */
  is_enable?: Flag;
}

/** Taxes compound in the order of their list. */
export interface OrderLineTax {
  tax_name: string;
  tax_rate_name: string;
  percent: Value;
  tax_id: number;
  tax_rate_id: number;
}

/** A group of jobs, as it stands on an order. */
export interface OrderService extends Choice {
  total_to_repair: Value;
  total_end: Value;
  total_review: Value;
  total_observations: Value;
  list_mechanic: { name: string; photo_url: string | null; is_selected: Flag }[] | null;
  total_price: Value | null;
}

export interface ServiceItemMechanic {
  name: string;
  photo_url: string | null;
  status_id: Value;
  hours: Value;
  minutes: Value;
}

/** A job: a service's item, on the order once it has an `order_item_id`. */
export interface OrderServiceItem extends Choice {
  order_item_id: number | null;
  is_repair: Flag;
  is_observation: Flag;
  is_review: Flag;
  /** One of the `STATUS_` values. */
  status: Value;
  mechanics: ServiceItemMechanic[] | null;
  total_mechanics: Value;
  total_products: Value;
  notes: string | null;
  /** -1: a price typed by hand; 0: none. */
  price_id: Value | null;
  /** Of one, with taxes. */
  price: Value | null;
  /** Of all, without taxes. */
  price_iva: Value | null;
  /** Of all, with taxes. */
  total: Value | null;
  quantity: Value | null;
  apply_iva: Flag;
  tax_list: OrderLineTax[] | null;
  service_aux_id: number;
  service_id: number;
  service_item_id: number;
}

export interface OrderProduct extends Choice {
  /** 0 while it is not on the order. */
  order_product_id: number;
  description?: string | null;
  code: string | null;
  /** Of one; with taxes where `apply_iva` is 1. */
  price: Value | null;
  quantity: Value | null;
  total: Value | null;
  apply_iva: Flag;
  tax_list: OrderLineTax[] | null;
  company_id: number;
  responsible_mechanic: string | null;
  responsible_mechanic_id: number | null;
  photo_url: string | null;
  photo_url_large?: string | null;
  cost?: Value | null;
  inventory?: Value | null;
  external_product_id?: number;
  type?: number;
}

export interface OrderMechanic extends Choice {
  email: string | null;
  photo_url: string | null;
  is_selected: Flag;
  order_mechanic_id?: number;
}

export interface ServiceItemMechanicStatus {
  user_id: number;
  repair_order_service_item_id: number;
  repair_order_mechanic_id: number;
  name: string;
  photo_url: string | null;
  array_status: { id: number; name?: string; is_select: Flag }[];
  hours: Value;
  minutes: Value;
  duration: string | null;
  /** What he gets for his work on the job. */
  quantity?: Value | null;
}

export interface JobCost {
  name: string;
  cost: Value;
}

export interface JobPriceOption {
  id: number;
  price: Value;
  price_iva: Value;
  checked: Flag;
}

/** A car wash's package, or another service that the company offers. */
export interface ServicePackage extends Choice {
  service_type_id?: number;
  company_items?: { id: number; is_select: number }[];
  value?: string;
  service_titles?: unknown[];
  /** Only when it is created. */
  service_type?: number;
}

export interface SubServicePrice {
  id: number;
  cost: Value;
  is_apply_iva: Flag;
  /** With taxes. */
  price: Value;
  /** Without taxes. */
  sut_total: Value;
}

/** `id` is 0 until it is stored. */
export interface SubServiceTax extends OrderLineTax {
  id: number;
  is_update?: Flag;
}

export interface SubService extends Choice {
  service_id: number;
  apply_iva: Flag;
  service_type_id: number;
  prices: SubServicePrice[];
  tax_list?: SubServiceTax[];
}

/** A body for which a package is offered, or not. */
export interface PackageStyle extends VehicleStyle {
  is_select: Flag;
}

/** A package as the reception of a car offers it. */
export interface OrderPackage extends Choice {
  photo_url: string | null;
  is_select: Flag;
  service_item_list: { name: string; price: Value }[] | null;
}
