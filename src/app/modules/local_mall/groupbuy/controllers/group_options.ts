import { compareStructural, makeAutoObservable, observableRef } from 'mobx';
import { fenOf } from '@/app/core/payment/money';
import type {
  GroupbuyDetailModel,
  GroupbuyDetailSkuParamModel,
} from '@/app/data/models/groupbuy/groupbuy_detail';

const most = 99;

/** The chosen options of a product, one from each group (such as colour and size). Together they select a SKU. */
export class GroupOptions {
  /** The index of the chosen option in each group. */
  chosen: number[];

  constructor(public product: GroupbuyDetailModel) {
    this.chosen = product.optionGroups.map(() => 0);
    makeAutoObservable(this, { product: observableRef, chosen: observableRef }, { autoBind: true });
  }

  /** Takes over the reloaded product. Resets the choice if the options have changed. */
  renew(product: GroupbuyDetailModel) {
    if (!compareStructural(product.optionGroups, this.product.optionGroups)) {
      this.chosen = product.optionGroups.map(() => 0);
    }
    this.product = product;
  }

  choose(group: number, option: number) {
    this.chosen = this.chosen.with(group, option);
  }

  /** The server's name for the chosen SKU: "红/颜色/L/尺寸/". */
  private get wanted(): string {
    const groups = this.product.optionGroups;
    return groups.map(({ name, options }, i) => `${options[this.chosen[i] ?? 0]}/${name}/`).join('');
  }

  /** Undefined if the product isn't sold with these options. */
  get sku(): GroupbuyDetailSkuParamModel | undefined {
    const { skus, optionGroups } = this.product;
    if (skus.length < 2 || optionGroups.length === 0) return skus[0];
    return skus.find(({ name }) => name === this.wanted);
  }

  /** The SKU's name in an order request; empty if it can't be ordered. */
  get specName(): string {
    const { skus, optionGroups, title } = this.product;
    if (skus.length === 0) return this.wanted || title;
    return this.sku ? (optionGroups.length > 0 && this.wanted) || this.sku.name : '';
  }

  /** For residents: "红 L". */
  get specShortName(): string {
    const { optionGroups } = this.product;
    const words = optionGroups.map(({ options }, i) => options[this.chosen[i] ?? 0]);
    return words.join(' ') || (this.sku?.name.split('/')[0] ?? '');
  }

  /** The heading for a product without options, from the name of its only SKU: "颜色" for "红/颜色/". */
  get specSectionTitle(): string {
    const words = (this.sku?.name ?? '').split('/').filter((word) => word.trim());
    return words.length > 1 ? (words.at(-1) as string).trim() : '规格';
  }

  /** Of one piece, in fen. */
  get unitPrice(): number {
    const { sku, product } = this;
    const { isFlash, flashYuan, productPrice } = product;
    if (!sku) return fenOf((isFlash && flashYuan) || productPrice);
    return fenOf((isFlash ? sku.secKillPrice : sku.salePrice) || sku.price || productPrice);
  }

  /** How many one order may have. */
  get limitNum(): number {
    const { sku, product } = this;
    const ofSku = sku && (product.isFlash ? sku.remainNum : sku.stock);
    const there = ofSku ?? product.remainNum;
    return there > 0 ? Math.min(there, most) : most;
  }
}
