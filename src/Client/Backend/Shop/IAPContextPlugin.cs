using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the shop and the table of currencies to all contexts.</summary>
public sealed class IAPContextPlugin : ContextPlugin
{
    public CurrencyData currencyData = new();

    private ShopService? _service;

    public override Promise BindComponents(StandardContext context)
    {
        _service = new(new Shop());
        context.InjectionBinder.Bind<Shop>().ToValue(_service.Shop).CrossContext();
        context.InjectionBinder.Bind<CurrencyData>().ToValue(currencyData).CrossContext();
        context.InjectionBinder.Bind<ShopService>().ToValue(_service).CrossContext();
        return base.BindComponents(context);
    }

    public override Promise AfterBind(StandardContext context)
    {
        _service!.BindComponents(context.InjectionBinder.GetInstance<PlayerAccountData>(), context.InjectionBinder.GetInstance<TitleData>());
        return base.AfterBind(context);
    }

    public override void UnbindComponents(StandardContext context)
    {
        context.InjectionBinder.Unbind<Shop>();
        context.InjectionBinder.Unbind<ShopService>();
        context.InjectionBinder.Unbind<CurrencyData>();
        _service?.Dispose();
    }
}
